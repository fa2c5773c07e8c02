#include "session/purchases.h"

#include "session/jabber.h"

void Purchases::OnLoggedIn() { quobi::IAPurchaser::GetInstance()->AddInAppListener(this); }

void Purchases::OnLoggedOut() { quobi::IAPurchaser::GetInstance()->RemoveInAppListener(this); }

void Purchases::PurchaseProduct(const std::string& product_id) {
    quobi::IAPurchaser::GetInstance()->PurchaseProduct(product_id, session_.GetMyJid().Str());
}

void Purchases::OnGetProductsSuccess(std::vector<ProductInfoStruct>) {}
void Purchases::OnGetProductsError(std::string) {}
void Purchases::OnPurchaseSuccess(std::string, std::string) {}
void Purchases::OnPurchaseError(std::string message) { SignalPurchaseError(message); }
