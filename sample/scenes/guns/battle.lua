-- Towed guns arrive, unfold, dig in, fire, fold up and leave. Howitzers and rockets fire beside them.
local Armies = require 'Logic.Armies'
local ArmyKinds = require 'GameData.Armies'

local TOWED, HOWITZER, ROCKETS, RIFLES = 3, 6, 8, 1
local HP = 1000
local ROLL, DIG, FIRE = 7, 4, 9    -- seconds that the guns need to arrive and to dig in, and for which they fire

local isFiring = true

-- Lets each figure of an army hit a random enemy every few seconds.
local function fire(id, kind, count, pause)
    if not isFiring then return end
    for figure = 1, count do
        local target = math.random(8)
        Armies.Aim(1, id, figure, 2, 1, target)
        Armies.Hit(1, id, {
            figure = figure, weapon = ArmyKinds[kind].weapon, targetOwner = 2, targetId = 1, target = target, left = HP - 100,
        })
    end
    Field.after(pause, function() fire(id, kind, count, pause) end)
end

local function fight(id, kind, count, pause)
    Armies.Fight(1, id, 2, 1)
    fire(id, kind, count, pause)
end

-- Each army is given by its owner (1 is the player, 2 the enemy) and by its own number.
Field.begin(2, function()
    Field.appear(1, 1, TOWED, 2, 3, 0, 'Gunners', { range = 16 })
    Field.appear(1, 2, HOWITZER, 2, 0, 2, 'Howitzers')
    Field.appear(1, 3, ROCKETS, 2, 0, -3, 'Rockets')
    Field.appear(2, 1, RIFLES, 8, -5, 0, 'Militia')
    Armies.Mark(1, 1, true)
    Armies.March(1, 1, { Field.node(2, 0), Field.node(1, 0), Field.node(0, 0) })
    Field.after(ROLL, function() Armies.DigIn(1, 1, DIG) end)
    Field.after(ROLL + DIG, function()
        fight(1, TOWED, 2, 4)
        fight(2, HOWITZER, 2, 3)
        fight(3, ROCKETS, 2, 5)
    end)
    Field.after(ROLL + DIG + FIRE, function()
        isFiring = false
        Armies.March(1, 1, { Field.node(1, 0), Field.node(2, -1), Field.node(3, -2) })
    end)
end)
