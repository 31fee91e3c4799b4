-- what the server would have told
local NAMES = { 'Amina Diallo', '陈伟', 'Ingrid Holm', 'Rafael Ortiz', 'Mei Tanaka', 'Olga Petrova', 'Tomás Silva', 'Priya Nair', 'Jonas Weber' }

local commanders = require 'Logic.Session'.commanders
for place, name in ipairs(NAMES) do commanders[place] = { name = name, power = math.floor(90000 / place) } end
require 'Logic.UI.Panels'.Open 'Commanders'
