-- Infantry digs in, is shot at until its bunker is damaged, and leaves it. Beside it, other soldiers guard the yard of a depot, where they
-- heal.
local Armies = require 'Logic.Armies'
local ArmyKinds = require 'GameData.Armies'
local Buildings = require 'Logic.Buildings'
local Side = require('GameData.Kinds').Side

local RIFLES, TANKS, DEPOT = 1, 2, 2
local HP, MEN = 1000, 8
local DIG, FIRE, LEAVE = 2, 5, 13
-- Seconds between two shots of a figure. This is fast, so that the bunker gets damaged while the scene runs.
local PAUSE = 0.5

local isFighting = true
local remainingHp = {}    -- the remaining strength of each figure, by the owner of its army and its own number

-- Each figure of an army hits a random figure of the other army, again and again.
local function fire(owner, kind, count, foe, foes, damage)
    if not isFighting then return end
    for figure = 1, count do
        local target = math.random(foes)
        local key = foe * 100 + target
        remainingHp[key] = math.max(HP * 0.2, (remainingHp[key] or HP) - damage)
        Armies.Aim(owner, 1, figure, foe, 1, target)
        Armies.Hit(owner, 1, {
            figure = figure, weapon = ArmyKinds[kind].weapon, targetOwner = foe, targetId = 1, target = target, left = remainingHp[key],
        })
    end
    Field.after(PAUSE, function() fire(owner, kind, count, foe, foes, damage) end)
end

-- Each army is given by its owner (1 is the player, 2 the enemy) and by its own number.
Field.begin(1, function()
    Field.appear(1, 1, RIFLES, MEN, 0, -2, 'Rifles')
    Field.appear(2, 1, RIFLES, 10, -4, -2, 'Raiders')
    Field.appear(1, 2, RIFLES, 6, 1, 2, 'Guards', { hps = { 500, 600, 900, 400, HP, 300 } })
    local node = Field.node(-1, 1)
    Buildings.Appear { owner = 1, id = 3, side = Side.own, guild = 1, kind = DEPOT, army = TANKS, node = node, hp = HP, most = HP }

    -- Four soldiers stand at the corners of the yard. The last position is the door, through which the others go inside.
    local x, z = require 'Logic.World'.PlaceOf(node)
    local positions = { x + 2, 0, z - 2.4, x + 2.6, 0, z + 0.6, x + 0.4, 0, z + 2.8, x - 1.4, 0, z - 2.8, x, 0, z }
    local directions = { 0, 0, -1, 1, 0, 0, 0, 0, 1, -1, 0, -1 }
    Armies.Garrison(1, 2, x, z, positions, directions, false)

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
