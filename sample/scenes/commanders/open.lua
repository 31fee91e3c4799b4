-- Opens the list of commanders with players that the server would report.
local NAMES = {
    'Amina Diallo', '陈伟', 'Ingrid Holm', 'Rafael Ortiz', 'Mei Tanaka', 'Olga Petrova', 'Tomás Silva', 'Priya Nair', 'Jonas Weber',
}

local commanders = require 'Logic.Session'.commanders
for rank, name in ipairs(NAMES) do commanders[rank] = { name = name, power = math.floor(90000 / rank) } end
require 'Logic.UI.Panels'.Open 'Commanders'
