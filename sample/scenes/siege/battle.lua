-- A depot fires back until it falls; the village beside it burns, and stays.
local Armies = require 'Logic.Armies'
local ArmyKinds = require 'GameData.Armies'
local Buildings = require 'Logic.Buildings'
local Side = require('GameData.Kinds').Side

local TANKS, HOWITZERS, VILLAGE, DEPOT = 2, 6, 1, 2
local HP = 1000
-- what one shot takes, and the seconds from one to the next
local DAMAGE, PAUSE = 60, 2.6

local left = { [1] = HP, [2] = HP }

-- Each figure of an army hits a building in turn, until nothing is left of it.
local function fire(id, kind, count, building, figure)
    if left[building] == 0 then return Armies.Rest(1, id) end
    left[building] = math.max(0, left[building] - DAMAGE)
    Armies.Aim(1, id, figure, 2, building, 0)
    Armies.Hit(1, id, { figure = figure, weapon = ArmyKinds[kind].weapon, targetOwner = 2, targetId = building, target = 0, left = left[building], isKill = left[building] == 0 })
    Field.after(PAUSE / count, function() fire(id, kind, count, building, figure % count + 1) end)
end

-- The depot hits one tank after the other, as long as it stands.
local function defend(figure, hp)
    if left[DEPOT] == 0 then return end
    Buildings.Hit(2, DEPOT, 1, 2, figure, hp)
    Field.after(PAUSE, function() defend(figure % 4 + 1, figure == 4 and hp - DAMAGE or hp) end)
end

Field.begin(1, function()
    Buildings.Appear { owner = 2, id = VILLAGE, side = Side.enemy, kind = VILLAGE, army = TANKS, node = Field.node(-3, -2), hp = HP, most = HP }
    Buildings.Appear { owner = 2, id = DEPOT, side = Side.enemy, kind = DEPOT, army = TANKS, node = Field.node(-3, 1), hp = HP, most = HP }
    Field.appear(1, 1, HOWITZERS, 3, 1, -2, 'Howitzers')
    Field.appear(1, 2, TANKS, 4, 1, 1, '1st Armour')
    Field.after(0.5, function()
        for id, kind in ipairs { HOWITZERS, TANKS } do
            Buildings.SetFighting(2, id, true)
            Armies.Fight(1, id, 2, id)
            fire(id, kind, id == 1 and 3 or 4, id, 1)
        end
        defend(1, HP - DAMAGE)
    end)
end)
