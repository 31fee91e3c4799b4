-- A depot fires back until it falls; the village beside it burns, and stays.
local Armies = require 'Logic.Armies'
local ArmyKinds = require 'GameData.Armies'
local Buildings = require 'Logic.Buildings'
local Side = require('GameData.Kinds').Side

local TANKS, HOWITZERS, VILLAGE, DEPOT = 2, 6, 1, 2
local WIDTH, HP = 64, 1000
-- what one shot takes, and the seconds from one to the next
local DAMAGE, PAUSE = 60, 2.6

math.randomseed(5)

-- seen from the middle of the picture: columns away from the camera are below 0, rows to the left are
local function node(column, row) return WIDTH / 2 + column + (WIDTH / 2 + row) * WIDTH end
local function after(seconds, call) LuaAssistantCommonUtil.CallDelay(call, seconds) end

local function appear(id, kind, count, column, row, name)
    local figures = {}
    for i = 1, count do figures[i] = i end
    Armies.Appear {
        owner = 1, id = id, side = Side.own, guild = 1, kind = kind, node = node(column, row), facing = { -1, 0 }, figures = figures, hp = HP, name = name, level = 2, power = HP,
    }
end

local left = { [1] = HP, [2] = HP }

-- Each figure of an army hits a building in turn, until nothing is left of it.
local function fire(id, kind, count, building, figure)
    if left[building] == 0 then return Armies.Rest(1, id) end
    left[building] = math.max(0, left[building] - DAMAGE)
    Armies.Aim(1, id, figure, 2, building, 0)
    Armies.Hit(1, id, { figure = figure, weapon = ArmyKinds[kind].weapon, targetOwner = 2, targetId = building, target = 0, left = left[building], isKill = left[building] == 0 })
    after(PAUSE / count, function() fire(id, kind, count, building, figure % count + 1) end)
end

-- The depot hits one tank after the other, as long as it stands.
local function defend(figure, hp)
    if left[DEPOT] == 0 then return end
    Buildings.Hit(2, DEPOT, 1, 2, figure, hp)
    after(PAUSE, function() defend(figure % 4 + 1, figure == 4 and hp - DAMAGE or hp) end)
end

require 'Logic.Session'.player.id = 1
World2D.InitHexgonMap(WIDTH, WIDTH, 2.5)
after(0.2, function()
    MapMgr.Instance:CreateMapArea()
    DataCacheUtil.SetCurCtrlCamDatas(1, MapMgr.Instance.MainCamera)
    Buildings.Appear { owner = 2, id = VILLAGE, side = Side.enemy, kind = VILLAGE, army = TANKS, node = node(-3, -2), hp = HP, most = HP }
    Buildings.Appear { owner = 2, id = DEPOT, side = Side.enemy, kind = DEPOT, army = TANKS, node = node(-3, 1), hp = HP, most = HP }
    appear(1, HOWITZERS, 3, 1, -2, 'Howitzers')
    appear(2, TANKS, 4, 1, 1, '1st Armour')
    after(0.5, function()
        for id, kind in ipairs { HOWITZERS, TANKS } do
            Buildings.SetFighting(2, id, true)
            Armies.Fight(1, id, 2, id)
            fire(id, kind, id == 1 and 3 or 4, id, 1)
        end
        defend(1, HP - DAMAGE)
    end)
end)
