-- Tanks drive in and soldiers run up; then all of them die at the same moment.
local Armies = require 'Logic.Armies'

local RIFLES, TANKS = 1, 2
local PLAYER, ENEMY = Field.PLAYER, Field.ENEMY
local TANK_ARMY, RIFLE_ARMY = 1, 2    -- the ids of the armies
local HP = 100
local EXPLODES = 1    -- the kind of hit that throws figures into the air

-- Creates an army and lets it march to the middle of the picture.
local function drive(owner, id, kind, count, row)
    Field.appear(owner, id, kind, count, 3, row, nil, { hp = HP, facing = { -1, 0 } })
    Armies.March(owner, id, { Field.node(2, row), Field.node(1, row), Field.node(0, row) })
end

-- Kills all figures of an army at once.
local function die(owner, id)
    local troop = MapUnitUtil.GetUnit(owner, id):GetBindedTroop()
    -- The figure dies (true) without an attacker (nil).
    for _, figure in ipairs(troop.m_units) do figure:Hurted(nil, true, HP, EXPLODES) end
end

Field.begin(1, function()
    drive(PLAYER, TANK_ARMY, TANKS, 4, -1)
    drive(ENEMY, RIFLE_ARMY, RIFLES, 10, 1)
    Field.after(4, function()
        die(PLAYER, TANK_ARMY)
        die(ENEMY, RIFLE_ARMY)
    end)
end)
