-- Infantry digs in, is shot at until its bunker is damaged, and leaves it. Beside it, other soldiers guard the yard of a depot, where they
-- heal.
local Armies = require 'Logic.Armies'
local ArmyKinds = require 'GameData.Armies'
local Buildings = require 'Logic.Buildings'
local Side = require('GameData.Kinds').Side

local RIFLES, TANKS, DEPOT = 1, 2, 2
local PLAYER, ENEMY = Field.PLAYER, Field.ENEMY
-- The ids of the armies. The fighters of both sides have the same id.
local FIGHTERS, GUARDS = 1, 2
local HP = 1000
-- Numbers of figures, and damage of their shots.
local RIFLEMEN, RAIDERS = 8, 10
local RIFLEMAN_DAMAGE, RAIDER_DAMAGE = 20, 10
-- Seconds until the riflemen dig in, until the fight begins, and until they leave their bunker.
local DIG, FIRE, LEAVE = 2, 5, 13
-- Seconds between two shots of a figure. This is fast, so that the bunker gets damaged while the scene runs.
local PAUSE = 0.5

local isFighting = true
local remainingHp = {}    -- the remaining strength of each figure, by the owner of its army and its own number

-- Each figure of an army hits a random figure of the other army, again and again. "foe" is the owner of the other army, and
-- "foeCount" is the number of its figures.
local function fire(owner, count, foe, foeCount, damage)
    if not isFighting then return end
    for figure = 1, count do
        local target = math.random(foeCount)
        local key = foe * 100 + target
        remainingHp[key] = math.max(HP * 0.2, (remainingHp[key] or HP) - damage)
        Armies.Aim(owner, FIGHTERS, figure, foe, FIGHTERS, target)
        Armies.Hit(owner, FIGHTERS, {
            figure = figure, weapon = ArmyKinds[RIFLES].weapon, targetOwner = foe, targetId = FIGHTERS, target = target,
            left = remainingHp[key],
        })
    end
    Field.after(PAUSE, function() fire(owner, count, foe, foeCount, damage) end)
end

Field.begin(1, function()
    Field.appear(PLAYER, FIGHTERS, RIFLES, RIFLEMEN, 0, -2, 'Rifles')
    Field.appear(ENEMY, FIGHTERS, RIFLES, RAIDERS, -4, -2, 'Raiders')
    Field.appear(PLAYER, GUARDS, RIFLES, 6, 1, 2, 'Guards', { hps = { 500, 600, 900, 400, HP, 300 } })
    local node = Field.node(-1, 1)
    Buildings.Appear {
        owner = PLAYER, id = 3, side = Side.own, guild = PLAYER, kind = DEPOT, army = TANKS, node = node, hp = HP, most = HP,
    }

    -- Four soldiers stand at the corners of the yard. The last position is the door, through which the others go inside.
    local x, z = require 'Logic.World'.PlaceOf(node)
    local positions = { x + 2, 0, z - 2.4, x + 2.6, 0, z + 0.6, x + 0.4, 0, z + 2.8, x - 1.4, 0, z - 2.8, x, 0, z }
    local directions = { 0, 0, -1, 1, 0, 0, 0, 0, 1, -1, 0, -1 }
    -- With "false", the soldiers walk to their positions instead of being there at once.
    Armies.Garrison(PLAYER, GUARDS, x, z, positions, directions, false)

    Field.after(DIG, function() Armies.UseBunker(PLAYER, FIGHTERS, 'enter') end)
    Field.after(FIRE, function()
        Armies.UseBunker(PLAYER, FIGHTERS, 'fight', ENEMY, FIGHTERS)
        Armies.Fight(ENEMY, FIGHTERS, PLAYER, FIGHTERS)
        fire(PLAYER, RIFLEMEN, ENEMY, RAIDERS, RIFLEMAN_DAMAGE)
        fire(ENEMY, RAIDERS, PLAYER, RIFLEMEN, RAIDER_DAMAGE)
    end)
    Field.after(LEAVE, function()
        isFighting = false
        Armies.Rest(ENEMY, FIGHTERS)
        Armies.UseBunker(PLAYER, FIGHTERS, 'leave')
    end)
end)
