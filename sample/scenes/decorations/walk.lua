-- Riflemen walk through the woods, which fade around them.
local Armies = require 'Logic.Armies'

local RIFLES, COUNT = 1, 10
local ID = 1                       -- the number of the player's only army
local ROW, FROM, TO = 2, -6, 8     -- the row in which the army walks, and its first and last column

Field.begin(1, function()
    local way = {}
    for column = FROM + 1, TO do way[#way + 1] = Field.node(column, ROW) end
    Field.appear(Field.PLAYER, ID, RIFLES, COUNT, FROM, ROW, nil, { facing = { 1, 0 } })
    Armies.March(Field.PLAYER, ID, way)
end)
