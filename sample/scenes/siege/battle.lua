-- A depot fires back until it is destroyed. The village beside it burns, but keeps standing.
local Armies = require 'Logic.Armies'
local ArmyKinds = require 'GameData.Armies'
local Buildings = require 'Logic.Buildings'
local Side = require('GameData.Kinds').Side

-- The kinds of armies and buildings. The kind of a building is also its id.
local TANKS, HOWITZERS, VILLAGE, DEPOT = 2, 6, 1, 2
local PLAYER, ENEMY = Field.PLAYER, Field.ENEMY
-- The ids of the player's armies, and their numbers of figures.
local HOWITZERS_ID, TANKS_ID = 1, 2
local HOWITZER_COUNT, TANK_COUNT = 3, 4
local BUILDING_FIGURE = 0    -- a building has a single figure with this number
local HP = 1000
local DAMAGE = 60    -- strength that a building loses by a shot
local PAUSE = 2.6    -- seconds between two shots of a figure

local remainingHp = { [VILLAGE] = HP, [DEPOT] = HP }

-- The figures of an army hit a building one after the other, until it has no strength left.
local function fire(id, kind, count, building, figure)
    if remainingHp[building] == 0 then return Armies.Rest(PLAYER, id) end
    remainingHp[building] = math.max(0, remainingHp[building] - DAMAGE)
    Armies.Aim(PLAYER, id, figure, ENEMY, building, BUILDING_FIGURE)
    Armies.Hit(PLAYER, id, {
        figure = figure, weapon = ArmyKinds[kind].weapon, targetOwner = ENEMY, targetId = building, target = BUILDING_FIGURE,
        left = remainingHp[building], isKill = remainingHp[building] == 0,
    })
    Field.after(PAUSE / count, function() fire(id, kind, count, building, figure % count + 1) end)
end

-- The depot hits one tank after the other, until the depot is destroyed. "hp" is what the tank has left after the hit. It becomes lower
-- when all four tanks were hit, so they lose strength equally.
local function defend(figure, hp)
    if remainingHp[DEPOT] == 0 then return end
    Buildings.Hit(ENEMY, DEPOT, PLAYER, TANKS_ID, figure, hp)
    local isLastTank = figure == TANK_COUNT
    Field.after(PAUSE, function() defend(figure % TANK_COUNT + 1, isLastTank and hp - DAMAGE or hp) end)
end

-- Creates a building of the enemy. Its kind is also its id.
local function appear(kind, row)
    local node = Field.node(-3, row)
    Buildings.Appear { owner = ENEMY, id = kind, side = Side.enemy, kind = kind, army = TANKS, node = node, hp = HP, most = HP }
end

Field.begin(1, function()
    appear(VILLAGE, -2)
    appear(DEPOT, 1)
    Field.appear(PLAYER, HOWITZERS_ID, HOWITZERS, HOWITZER_COUNT, 1, -2, 'Howitzers')
    Field.appear(PLAYER, TANKS_ID, TANKS, TANK_COUNT, 1, 1, '1st Armour')
    Field.after(0.5, function()
        Buildings.SetFighting(ENEMY, VILLAGE, true)
        Armies.Fight(PLAYER, HOWITZERS_ID, ENEMY, VILLAGE)
        fire(HOWITZERS_ID, HOWITZERS, HOWITZER_COUNT, VILLAGE, 1)
        Buildings.SetFighting(ENEMY, DEPOT, true)
        Armies.Fight(PLAYER, TANKS_ID, ENEMY, DEPOT)
        fire(TANKS_ID, TANKS, TANK_COUNT, DEPOT, 1)
        defend(1, HP - DAMAGE)
    end)
end)
