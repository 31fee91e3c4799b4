-- The texts of the scripts' screens in the player's language.
local rows = require 'GameData.Texts'

local LANGUAGE_KEY = 'lang'
local FALLBACK = 'ENG'

local Texts = { languages = rows.languages }
local language = FALLBACK

function Texts.ReadLanguage()
    local chosen = KeyValueStore.GetText(LANGUAGE_KEY)
    language = rows.Login[chosen] and chosen or FALLBACK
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
local TWINS = { ['<'] = '＜', ['>'] = '＞', ['|'] = '｜', ['='] = '＝', ['['] = '［' }
function Texts.Plain(text) return (text:gsub('[<>|=%[]', TWINS)) end

-- In letters: in UTF-8 all but the first byte of each are of one kind.
function Texts.Length(text) return select(2, text:gsub('[^\128-\191]', '')) end

-- 12,500 in English, and as the language writes it in others
function Texts.Number(number)
    local text = ('%d'):format(number):reverse():gsub('(%d%d%d)', '%1,'):reverse():gsub('^,', '')
    return (text:gsub(',', Texts.Get 'ThousandsMark'))
end

-- 12.4K where there is no room for all digits
function Texts.Short(number) return number < 1000 and tostring(number) or ('%.1fK'):format(number / 1000) end

return Texts
