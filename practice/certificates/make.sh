#!/usr/bin/env bash
# Creates new certificates for the practice server. Their private keys are public, so only tests and development builds
# may trust the root certificate. The private keys of the root certificates are not saved.
set -euo pipefail
cd "$(dirname "$0")"
work=$(mktemp -d)
trap 'rm -rf "$work"' EXIT

cat >"$work/ca.cnf" <<END
[ca]
default_ca = it
[it]
database = $work/index
new_certs_dir = $work
default_md = sha256
policy = names
rand_serial = yes
unique_subject = no
default_startdate = 20200101000000Z
default_enddate = 21200101000000Z
[names]
commonName = supplied
[root]
basicConstraints = critical, CA:true
keyUsage = critical, keyCertSign, cRLSign
subjectKeyIdentifier = hash
END
touch "$work/index"

# issue NAME SUBJECT SECTION ARGUMENTS...: creates a key and a certificate. ARGUMENTS tell openssl who signs it.
issue() {
  openssl req -new -newkey ec -pkeyopt ec_paramgen_curve:prime256v1 -nodes \
    -subj "/CN=$2" -keyout "$work/$1.key" -out "$work/$1.csr" 2>/dev/null
  openssl ca -batch -notext -config "$work/ca.cnf" -extensions "$3" -in "$work/$1.csr" -out "$work/$1.crt" "${@:4}" 2>/dev/null
}

# server NAME HOST ROOT: creates the certificate of a server, signed by ROOT, and saves it with its key as NAME.pem.
server() {
  printf '[%s]\nbasicConstraints = CA:false\nextendedKeyUsage = serverAuth\nsubjectAltName = DNS:%s\n' "$1" "$2" >>"$work/ca.cnf"
  issue "$1" "$2" "$1" -cert "$work/$3.crt" -keyfile "$work/$3.key"
  cat "$work/$1.crt" "$work/$1.key" >"$1.pem"
}

issue root "Practice root for tests" root -selfsign -keyfile "$work/root.key"
issue unknown "Root that nobody trusts" root -selfsign -keyfile "$work/unknown.key"
server localhost localhost root
server wrong-host elsewhere.test root
server unknown-root localhost unknown
cp "$work/root.crt" root.pem
