-- Infantry digs in, is shot at until its bunker is worn, and leaves it. Beside it others man a depot's yard, where their wounds heal.
local Armies = require 'Logic.Armies'
local ArmyKinds = require 'GameData.Armies'
local Buildings = require 'Logic.Buildings'
local Side = require('GameData.Kinds').Side

local RIFLES, TANKS, DEPOT = 1, 2, 2
local HP, MEN = 1000, 8
local DIG, FIRE, LEAVE = 2, 5, 13
-- seconds between two shots of one figure: quick, for the bunker to wear within the scene
local PAUSE = 0.5

local isFighting = true
local left = {}

-- Everybody of one army hits somebody of the other.
local function fire(owner, kind, count, foe, foes, damage)
    if not isFighting then return end
    for figure = 1, count do
        local target = math.random(foes)
        local key = foe * 100 + target
        left[key] = math.max(HP * 0.2, (left[key] or HP) - damage)
        Armies.Aim(owner, 1, figure, foe, 1, target)
        Armies.Hit(owner, 1, { figure = figure, weapon = ArmyKinds[kind].weapon, targetOwner = foe, targetId = 1, target = target, left = left[key] })
    end
    Field.after(PAUSE, function() fire(owner, kind, count, foe, foes, damage) end)
end

Field.begin(1, function()
    Field.appear(1, 1, RIFLES, MEN, 0, -2, 'Rifles')
    Field.appear(2, 1, RIFLES, 10, -4, -2, 'Raiders')
    Field.appear(1, 2, RIFLES, 6, 1, 2, 'Guards', { hps = { 500, 600, 900, 400, HP, 300 } })
    Buildings.Appear { owner = 1, id = 3, side = Side.own, guild = 1, kind = DEPOT, army = TANKS, node = Field.node(-1, 1), hp = HP, most = HP }

    -- four stand at the corners of the yard, the others go inside
    local x, z = require 'Logic.World'.PlaceOf(Field.node(-1, 1))
    Armies.Garrison(1, 2, x, z, { x + 2, 0, z - 2.4, x + 2.6, 0, z + 0.6, x + 0.4, 0, z + 2.8, x - 1.4, 0, z - 2.8, x, 0, z }, { 0, 0, -1, 1, 0, 0, 0, 0, 1, -1, 0, -1 }, false)

    Field.after(DIG, function() Armies.UseBunker(1, 1, 'enter') end)
    Field.after(FIRE, function()
        Armies.UseBunker(1, 1, 'fight', 2, 1)
        Armies.Fight(2, 1, 1, 1)
        fire(1, RIFLES, MEN, 2, 10, 20)
        fire(2, RIFLES, 10, 1, MEN, 10)
    end)
    Field.after(LEAVE, function()
        isFighting = false
        Armies.Rest(2, 1)
        Armies.UseBunker(1, 1, 'leave')
    end)
end)
