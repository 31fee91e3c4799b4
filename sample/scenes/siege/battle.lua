-- A depot fires back until it is destroyed. The village beside it burns, but keeps standing.
local Armies = require 'Logic.Armies'
local ArmyKinds = require 'GameData.Armies'
local Buildings = require 'Logic.Buildings'
local Side = require('GameData.Kinds').Side

local TANKS, HOWITZERS, VILLAGE, DEPOT = 2, 6, 1, 2
local HP = 1000
local DAMAGE = 60    -- strength that a building loses by a shot
local PAUSE = 2.6    -- seconds between two shots of a figure

local remainingHp = { [VILLAGE] = HP, [DEPOT] = HP }

-- The figures of an army hit a building one after the other, until it has no strength left. Figure 0 stands for the building.
local function fire(id, kind, count, building, figure)
    if remainingHp[building] == 0 then return Armies.Rest(1, id) end
    remainingHp[building] = math.max(0, remainingHp[building] - DAMAGE)
    Armies.Aim(1, id, figure, 2, building, 0)
    Armies.Hit(1, id, {
        figure = figure, weapon = ArmyKinds[kind].weapon, targetOwner = 2, targetId = building, target = 0,
        left = remainingHp[building], isKill = remainingHp[building] == 0,
    })
    Field.after(PAUSE / count, function() fire(id, kind, count, building, figure % count + 1) end)
end

-- The depot hits one tank after the other, until it is destroyed. All four tanks lose strength equally.
local function defend(figure, hp)
    if remainingHp[DEPOT] == 0 then return end
    Buildings.Hit(2, DEPOT, 1, 2, figure, hp)
    Field.after(PAUSE, function() defend(figure % 4 + 1, figure == 4 and hp - DAMAGE or hp) end)
end

-- Creates a building of the enemy. Its kind is also its id.
local function appear(kind, row)
    local node = Field.node(-3, row)
    Buildings.Appear { owner = 2, id = kind, side = Side.enemy, kind = kind, army = TANKS, node = node, hp = HP, most = HP }
end

-- Each army is given by its owner (1 is the player, 2 the enemy) and by its own number.
Field.begin(1, function()
    appear(VILLAGE, -2)
    appear(DEPOT, 1)
    Field.appear(1, 1, HOWITZERS, 3, 1, -2, 'Howitzers')
    Field.appear(1, 2, TANKS, 4, 1, 1, '1st Armour')
    Field.after(0.5, function()
        -- The howitzers (army 1) attack the village (building 1), and the tanks (army 2) attack the depot (building 2).
        for id, kind in ipairs { HOWITZERS, TANKS } do
            Buildings.SetFighting(2, id, true)
            Armies.Fight(1, id, 2, id)
            fire(id, kind, id == 1 and 3 or 4, id, 1)
        end
        defend(1, HP - DAMAGE)
    end)
end)
