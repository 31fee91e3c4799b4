-- Towed guns arrive, unfold, dig in, fire, fold up and leave. Howitzers and rockets fire beside them.
local Armies = require 'Logic.Armies'
local ArmyKinds = require 'GameData.Armies'

local TOWED, HOWITZER, ROCKETS, RIFLES = 3, 6, 8, 1
local PLAYER, ENEMY = Field.PLAYER, Field.ENEMY
-- The ids of the player's armies, and of the only army of the enemy.
local GUNNERS_ID, HOWITZERS_ID, ROCKETS_ID, MILITIA_ID = 1, 2, 3, 1
local HP = 1000
local MILITIA_COUNT = 8
local ROLL, DIG, FIRE = 7, 4, 9    -- seconds that the guns need to arrive and to dig in, and for which they fire

local isFiring = true

-- Lets each figure of an army hit a random enemy every few seconds.
local function fire(id, kind, count, pause)
    if not isFiring then return end
    for figure = 1, count do
        local target = math.random(MILITIA_COUNT)
        Armies.Aim(PLAYER, id, figure, ENEMY, MILITIA_ID, target)
        Armies.Hit(PLAYER, id, {
            figure = figure, weapon = ArmyKinds[kind].weapon, targetOwner = ENEMY, targetId = MILITIA_ID, target = target, left = HP - 100,
        })
    end
    Field.after(pause, function() fire(id, kind, count, pause) end)
end

-- Begins the fight of an army against the militia. The pause is the time between two shots of a figure, in seconds.
local function fight(id, kind, count, pause)
    Armies.Fight(PLAYER, id, ENEMY, MILITIA_ID)
    fire(id, kind, count, pause)
end

Field.begin(2, function()
    Field.appear(PLAYER, GUNNERS_ID, TOWED, 2, 3, 0, 'Gunners', { range = 16 })
    Field.appear(PLAYER, HOWITZERS_ID, HOWITZER, 2, 0, 2, 'Howitzers')
    Field.appear(PLAYER, ROCKETS_ID, ROCKETS, 2, 0, -3, 'Rockets')
    Field.appear(ENEMY, MILITIA_ID, RIFLES, MILITIA_COUNT, -5, 0, 'Militia')
    Armies.Mark(PLAYER, GUNNERS_ID, true)
    Armies.March(PLAYER, GUNNERS_ID, { Field.node(2, 0), Field.node(1, 0), Field.node(0, 0) })
    Field.after(ROLL, function() Armies.DigIn(PLAYER, GUNNERS_ID, DIG) end)
    Field.after(ROLL + DIG, function()
        fight(GUNNERS_ID, TOWED, 2, 4)
        fight(HOWITZERS_ID, HOWITZER, 2, 3)
        fight(ROCKETS_ID, ROCKETS, 2, 5)
    end)
    Field.after(ROLL + DIG + FIRE, function()
        isFiring = false
        Armies.March(PLAYER, GUNNERS_ID, { Field.node(1, 0), Field.node(2, -1), Field.node(3, -2) })
    end)
end)
