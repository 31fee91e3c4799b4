-- Riflemen walk through the woods, which fade around them.
local Armies = require 'Logic.Armies'

local RIFLES, COUNT = 1, 10
local ROW, FROM, TO = 2, -6, 8

Field.begin(1, function()
    local way = {}
    for column = FROM + 1, TO do way[#way + 1] = Field.node(column, ROW) end
    Field.appear(1, 1, RIFLES, COUNT, FROM, ROW, nil, { facing = { 1, 0 } })
    Armies.March(1, 1, way)
end)
