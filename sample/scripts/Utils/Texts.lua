-- The texts of the scripts' screens in the player's language.
local rows = require 'GameData.Texts'

local LANGUAGE_KEY = 'lang'
local FALLBACK = 'ENG'

-- Who reads traditional characters is closer to the simplified ones than to English.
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

-- A text that comes in several languages of its own.
function Texts.Pick(row) return row[language] or row[FALLBACK] end

-- The text with its %s and %d filled in.
function Texts.Get(key, ...)
    local row = rows[key] or error("there is no text '" .. key .. "'", 2)
    local text = Texts.Pick(row)
    return select('#', ...) > 0 and text:format(...) or text
end

-- What players write is no markup: its marks give way to their full-width twins.
local TWINS = { ['\\'] = '＼', ['<'] = '＜', ['>'] = '＞', ['|'] = '｜', ['='] = '＝', ['['] = '［' }
function Texts.Plain(text) return (text:gsub('[\\<>|=%[]', TWINS)) end

-- Control characters, among them those beyond ASCII, and the separators of lines and paragraphs.
local BREAKS = { '%c', '\194[\128-\159]', '\226\128[\168\169]' }
-- They turn the direction of reading, also of what follows the text.
local TURNS = { '\226\128[\170-\174]', '\226\129[\166-\169]' }

-- The first letters, all in one line.
function Texts.Line(text, most)
    for _, break_ in ipairs(BREAKS) do text = text:gsub(break_, ' ') end
    for _, turn in ipairs(TURNS) do text = text:gsub(turn, '') end
    local count = 0
    for at in text:gmatch '()[^\128-\191]' do
        if count == most then return text:sub(1, at - 1) end
        count = count + 1
    end
    return text
end

-- In letters: in UTF-8 all but the first byte of each are of one kind.
function Texts.Length(text) return select(2, text:gsub('[^\128-\191]', '')) end

-- 12,500 in English, and as the language writes it in others
function Texts.Number(number)
    local text = ('%d'):format(number):reverse():gsub('(%d%d%d)', '%1,'):reverse():gsub('^,', '')
    return (text:gsub(',', Texts.Get 'ThousandsMark'))
end

-- 12.4k where there is no room for all digits, as over the troops
function Texts.Short(number) return GameUtil.ConvertNumFormat(number) end

return Texts
