-- The texts of the panels in the player's language.
local rows = require 'GameData.Texts'

local LANGUAGE_KEY = 'lang'
local FALLBACK = 'ENG'

-- Languages that the game does not have, with the closest one that it has. Readers of traditional Chinese understand simplified Chinese
-- better than English.
local CLOSEST = { CHT = 'CHS' }

local Texts = { languages = rows.languages }
local language = FALLBACK

function Texts.ReadLanguage()
    local chosen = KeyValueStore.GetText(LANGUAGE_KEY)
    for _, offered in ipairs(rows.languages) do
        if offered.code == chosen or offered.code == CLOSEST[chosen] then language = offered.code end
    end
end

function Texts.Language() return language end

function Texts.Choose(chosen)
    language = chosen
    KeyValueStore.Set(LANGUAGE_KEY, chosen)
    KeyValueStore.Save()
end

-- Returns the player's language from a table of translations, or English if that language is missing.
function Texts.Pick(row) return row[language] or row[FALLBACK] end

-- Returns a text by its key, with the arguments in place of its %s and %d.
function Texts.Get(key, ...)
    local row = rows[key] or error("there is no text '" .. key .. "'", 2)
    local text = Texts.Pick(row)
    return select('#', ...) > 0 and text:format(...) or text
end

-- Makes a text of a player safe to show as rich text: characters that could begin markup are replaced by their full-width forms.
local FULL_WIDTH = { ['\\'] = '＼', ['<'] = '＜', ['>'] = '＞', ['|'] = '｜', ['='] = '＝', ['['] = '［' }
function Texts.Plain(text) return (text:gsub('[\\<>|=%[]', FULL_WIDTH)) end

-- Characters that would begin a new line: ASCII control characters, U+0080 to U+009F, and the separators of lines and paragraphs.
local LINE_BREAKS = { '%c', '\194[\128-\159]', '\226\128[\168\169]' }
-- Invisible characters that change the direction of reading, also for the text that follows.
local DIRECTION_MARKS = { '\226\128[\170-\174]', '\226\129[\166-\169]' }

-- Puts a text on one line, and cuts it after a number of letters.
function Texts.Line(text, mostLetters)
    for _, lineBreak in ipairs(LINE_BREAKS) do text = text:gsub(lineBreak, ' ') end
    for _, mark in ipairs(DIRECTION_MARKS) do text = text:gsub(mark, '') end
    local letterCount = 0
    for letterStart in text:gmatch '()[^\128-\191]' do
        if letterCount == mostLetters then return text:sub(1, letterStart - 1) end
        letterCount = letterCount + 1
    end
    return text
end

-- Returns the number of letters. In UTF-8 every byte of a letter but the first is between 128 and 191, so all other bytes are counted.
function Texts.Length(text) return select(2, text:gsub('[^\128-\191]', '')) end

-- Writes a whole number with the language's mark between the thousands, such as 12,500 in English.
function Texts.Number(number)
    -- Add a comma after every third digit of the reversed number. A comma that is then in front of the first digit is removed.
    local text = ('%d'):format(number):reverse():gsub('(%d%d%d)', '%1,'):reverse():gsub('^,', '')
    return (text:gsub(',', Texts.Get 'ThousandsMark'))
end

-- Writes a number in short, such as 12.4k, where there is no room for all digits.
function Texts.Short(number) return GameUtil.ConvertNumFormat(number) end

return Texts
