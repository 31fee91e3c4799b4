-- Tanks and riflemen leave tracks and footprints, which fade. A destroyed tank leaves a wreck, which burns and sinks.
local Armies = require 'Logic.Armies'

local RIFLES, TANKS = 1, 2
local PLAYER = Field.PLAYER
local ARMOUR, RIFLEMEN = 1, 2     -- the ids of the player's armies
local HP = 400
local DIE = 4                     -- seconds until a tank is destroyed
local ALONG_THE_ROW = { 0, 1 }    -- the direction in which the armies look and march

local function march(id, column, from, to)
    local way = {}
    for row = from, to do way[#way + 1] = Field.node(column, row) end
    Armies.March(PLAYER, id, way)
end

Field.begin(1, function()
    Field.appear(PLAYER, ARMOUR, TANKS, 4, 0, -3, '1st Armour', { hp = HP, facing = ALONG_THE_ROW })
    Field.appear(PLAYER, RIFLEMEN, RIFLES, 10, -3, -3, 'Rifles', { hp = HP, facing = ALONG_THE_ROW })
    march(ARMOUR, 0, -2, 9)
    march(RIFLEMEN, -3, -2, 9)
    -- Report only three of the four tanks, so that the second one is destroyed.
    Field.after(DIE, function() Armies.Count(PLAYER, ARMOUR, { 1, 3, 4 }, { HP, HP, HP }) end)
end)
