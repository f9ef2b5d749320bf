# Joins sources into files that are compiled at once: most of the time goes into headers and templates that all files of
# a room share.

option(JOINED "Join sources; compile_commands.json names each only without it" ON)

# Whoever changes one file waits for all that are joined with it, five seconds at most. So they are few, and what takes
# long stays alone.
set(MOST_JOINED 6)
set(MOST_JOINED_OF_SLOW 4)
set(SLOW_ROOMS "wire|content|server|life|net|witness|mapview|screens_(dev|windows)|test_.*")
set(ALONE
    src/game/save src/game/save_state src/life/feuds src/life/kingdom_life src/net/mirror src/net/session
    src/protocol/requests src/screens/dev/allies src/screens/dev/outside/dump src/screens/dev/picture_memory
    src/screens/dev/scenes/alliance_scenes src/screens/dev/scenes/army_window_scenes
    src/screens/dev/scenes/city_window_scenes src/screens/dev/scenes/hero_window_scenes
    src/screens/dev/scenes/hud_scenes src/screens/dev/scenes/march_scenes src/screens/dev/stand_in
    src/screens/dev/words/fight_deeds src/screens/dev/words/kingdom_deeds src/screens/dev/words/openers
    src/screens/dev/words/pans src/screens/dev/words/table src/screens/hud/hud src/screens/main/main_screen
    src/screens/shell/session_screens src/screens/windows/season/arena src/screens/windows/season/war
    src/server/gate src/server/others_news src/server/season/live_events src/server/services/rallies
    src/server/services/rally_fight src/server/social/social src/server/stand/days src/server/war/camps
    src/server/war/war src/wire/http_client src/wire/peer src/wire/server src/wire/stream src/wire/web_socket
    tests/battle/saved_battle_test tests/deployment/killed_test tests/game/composition_test tests/game/defence_test
    tests/game/fights_test tests/game/marches_test tests/game/progress_test tests/game/save_test
    tests/game/strangers_test tests/mapview/armies_test tests/mapview/orders_test tests/protocol/messages_test
    tests/screens/army_windows_test tests/screens/each_word_test tests/screens/event_windows_test
    tests/screens/hud_rules_test tests/server/gate_test tests/server/known_words_test tests/server/meetings_test
    tests/server/others_test tests/server/social_test tests/server/war_test tests/session/session_test
    tests/session/telling_test tests/session/trouble_test tests/together/client_test tests/together/programs_test
    tests/together/words_test)

function(join_sources result group sources)
    set(alone)
    foreach(source IN LISTS ALONE)
        if(${source}.cpp IN_LIST sources)
            list(APPEND alone ${source}.cpp)
        endif()
    endforeach()
    list(REMOVE_ITEM sources ${alone})
    if(JOINED)
        set(most ${MOST_JOINED})
        if(group MATCHES "^(${SLOW_ROOMS})$")
            set(most ${MOST_JOINED_OF_SLOW})
        endif()
        join_groups(sources ${group} ${most} "${sources}")
    endif()
    set(${result} ${alone} ${sources} PARENT_SCOPE)
endfunction()

# Splits the sources until few enough are left for one group. The hash of its name decides where one goes, so that a new
# one changes no other group than its own.
function(join_groups result group most sources)
    list(LENGTH sources count)
    if(count GREATER most)
        set(some)
        set(others)
        foreach(source IN LISTS sources)
            string(MD5 hash ${group}${source})
            if(hash MATCHES "^[0-7]")
                list(APPEND some ${source})
            else()
                list(APPEND others ${source})
            endif()
        endforeach()
        join_groups(some ${group}0 ${most} "${some}")
        join_groups(others ${group}1 ${most} "${others}")
        set(sources ${some} ${others})
    elseif(count GREATER 1)
        list(TRANSFORM sources REPLACE "^(src/)?(.+)" "#include \"\\2\"\n")
        list(JOIN sources "" lines)
        if(CMAKE_CXX_COMPILER_ID STREQUAL GNU)
            # Mistaken about types with members from an unnamed namespace of a joined file.
            string(PREPEND lines "#pragma GCC diagnostic ignored \"-Wsubobject-linkage\"\n")
        endif()
        set(sources ${CMAKE_BINARY_DIR}/joined/${group}.cpp)
        file(CONFIGURE OUTPUT ${sources} CONTENT "${lines}" @ONLY)
    endif()
    set(${result} ${sources} PARENT_SCOPE)
endfunction()
