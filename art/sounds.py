"""The music and the sound effects, all in C major. Sounds of success rise. Sounds of failure fall and are dull."""
from kit.catalog import add_sound
from kit.synth import RATE, bell, bubble, clap, drum, horn, marimba, mix, play, pluck, shaker, whoosh, with_reverb, wood

TUNE_SECONDS = 8  # the game repeats the tune after exactly this time
EIGHTH = TUNE_SECONDS / 32


def tune():
    melody = "E5 . G5 E5 C5 . D5 E5   A5 . G5 E5 C5 . A4 .   F5 . A5 F5 C5 . D5 F5   G5 . F5 E5 D5 B4 D5 ."
    bass = "C3 . . C3 G3 . E3 .   A2 . . A2 E3 . C3 .   F2 . . F3 C3 . A2 .   G2 . . G3 D3 . B2 ."
    chords = " ".join(f". {chord} " * 4 for chord in ("C4+E4+G4", "C4+E4+A4", "C4+F4+A4", "B3+D4+G4"))
    glints = ". . . . . . G6 .   . . . . . . E6 C6   . . . . . . A6 .   . . . . G6 . . ."
    beat = [(EIGHTH * index, shaker(), .3 if index % 2 else .16) for index in range(32)]
    beat += [(EIGHTH * index, clap(), .4) if index % 4 else (EIGHTH * index, drum(), .6) for index in range(0, 32, 2)]
    band = mix((0, play(marimba, melody, EIGHTH, .48)), (0, play(pluck, bass, EIGHTH, .45), .6),
               (0, play(pluck, chords, EIGHTH, .2), .17), (0, play(bell, glints, EIGHTH, .6), .13), *beat)
    return with_reverb(band, .1)[:TUNE_SECONDS * RATE]


def clink(low="B5", high="E6"):
    return mix((0, bell(low, .12), .7), (.055, bell(high, .35)))


def falling_coins(count):
    pairs = (("G5", "C6"), ("A5", "D6"), ("B5", "E6"), ("D6", "G6"), ("E6", "A6"), ("G6", "C7"))
    return mix(*((.085 * index, clink(*pairs[index % len(pairs)])) for index in range(count)))


def fanfare(steps, chord, step):
    rise = len(steps.split()) * step
    return with_reverb(mix((0, play(horn, steps, step, step * 1.1)), (rise, play(horn, chord, 0, .9), .55),
                           (rise, drum(), .7), (rise, play(bell, "C6 E6 G6 C7 G6 C7", .07, .6), .3)))


SOUNDS = {
    "Questionnaire_Music_Score_v5": tune,

    # All screens
    "UI_ButtonTap_v3": lambda: mix((0, bubble("G4", "G5", .07)), (.02, marimba("G5", .12), .5)),
    "Switch_Tap_v3": lambda: play(wood, "G5 C6", .05),
    "Panel_Tap-Open_v3": lambda: mix((0, whoosh(.24, 500, 2600), .7), (.06, play(marimba, "C5 G5", .08, .25))),
    "Panel_Tap-Close_v3": lambda: mix((0, whoosh(.24, 2600, 500), .7), (.04, play(marimba, "G5 C5", .08, .22))),
    "Cloud_Transition_Start_v3": lambda: mix((0, whoosh(.9, 300, 2400)), (.2, play(bell, "C5 E5 G5 C6", .11, .45), .4)),
    "Cloud_Transition_End_v3": lambda: mix((0, whoosh(.9, 2400, 300)), (.2, play(bell, "C6 G5 E5 C5", .11, .45), .4)),
    "Yarvel_Squeal_v3": lambda: with_reverb(mix((0, horn("G5", .14, "C6", .25)), (.19, horn("C6", .34, "G5", .25)))),

    # The lobby
    "Title_Entry_v3": lambda: with_reverb(mix((0, whoosh(.35, 500, 3000), .5), (.1, play(marimba, "G4 C5 E5 G5", .07)),
                                              (.4, play(bell, "C5+E5+G5+C6", 0, 1), .45))),
    "PlayButton_Tap_v3": lambda: with_reverb(mix((0, bubble("C4", "C5")), (.05, play(marimba, "C5 G5 C6+E5", .07)))),
    "Party_PlayButton_Tap_v4":
        lambda: with_reverb(mix((0, clap()), (.02, horn("G4", .14, "C5")), (.17, play(horn, "E5+G5", 0, .3), .6),
                                (.17, play(bell, "C6 G6 E6 C7", .05, .3), .3))),
    "UI_Matchmaking_v3": lambda: with_reverb(play(marimba, "C5 E5 G5 E5 D5 F5 A5 F5 E5 G5 B5 G5 D5 G5 B5 D6", .11, .2)),
    "UI_MatchmakingPlayerSettle_EndScreenXP_CategorySelectionCollapseWithoutCoin_v3":
        lambda: with_reverb(mix((0, bubble("C4", "G4", .09)), (.06, play(marimba, "E5+C6", 0, .3), .6))),
    "UI_Collecting_Boot_v3": lambda: with_reverb(falling_coins(5)),
    "UI_CategorySelection_ButtonTap_v3": clink,
    "UI_CategorySelection_Erase_v3": lambda: mix((0, whoosh(.18, 3000, 900), .6), (.02, bubble("E5", "G4", .15))),
    "UI_CategorySelection_Timer_v3": lambda: play(wood, "A5 . E5", .12),
    "UI_CategorySelection_Collapse_withCoin_Lvl_1_v3":
        lambda: with_reverb(mix((0, whoosh(.25, 2000, 500)), (.12, falling_coins(3)))),
    "UI_CategorySelection_Collapse_withCoin_Lvl_2_v3":
        lambda: with_reverb(mix((0, whoosh(.25, 2000, 500)), (.12, falling_coins(6)))),

    # Questions and answers
    "Questionnaire_Option_Pop_v3": lambda: bubble("C5", "C6", .09),
    "Questionnaire_Clock_v3": lambda: mix((0, wood("C6")), (0, wood("G5"), .5)),
    "Questionnaire_AnswerButton_Tap_v3": lambda: mix((0, wood("C5")), (.04, play(marimba, "G4+D5", 0, .25), .6)),
    "Questionnaire_OtherPlayer_Answer_Done_v3":
        lambda: mix((0, bubble("E4", "A4", .06)), (.04, marimba("A4", .18), .7)),
    "Questionnaire_CorrectAnswer_v3": lambda: with_reverb(play(bell, "E5 G5 C6+E6", .085, .75)),
    "Questionnaire_WrongAnswer_v3":
        lambda: mix((0, play(horn, "B3+F3", 0, .17)), (.19, horn("A3", .42, "F3")), (.19, horn("E3", .42, "B2"))),
    "Questionnaire_Like_v3":
        lambda: with_reverb(mix((0, bubble("E5", "A5", .08)), (.07, play(bell, "C6 G6", .07, .35), .7))),
    "Questionnaire_Dislike_v3": lambda: mix((0, bubble("A4", "F4")), (.11, bubble("E4", "A3", .2))),

    # The end of a game
    "UI_Win_v3": lambda: fanfare("G4 C5 E5 G5 . E5", "C5+E5+G5+C6", .13),
    "UI_LevelUp_v3": lambda: fanfare("C5 D5 E5 F5 G5 A5 B5", "E5+G5+C6", .07),
    "UI_Loose_v3": lambda: with_reverb(mix((0, play(horn, "E4 D4 C4", .3, .3)), (.9, horn("B3", .9, "A3", .7)),
                                           (.9, pluck("A2", .9), .6))),
    "UI_XP_Bar_Fill_v3": lambda: play(marimba, "C5 D5 E5 G5 A5 C6 D6 E6 G6 A6 C7", .06, .16),
}
for name, compose in SOUNDS.items():
    add_sound(f"YQ_SD_{name}", compose)
