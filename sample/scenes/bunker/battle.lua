-- Infantry digs in, is shot at until its bunker is worn, and leaves it. Beside it others man a depot's yard.
local Armies = require 'Logic.Armies'
local ArmyKinds = require 'GameData.Armies'
local Buildings = require 'Logic.Buildings'
local Side = require('GameData.Kinds').Side

local RIFLES, TANKS, DEPOT = 1, 2, 2
local WIDTH, HP, MEN = 64, 1000, 8
local DIG, FIRE, LEAVE = 2, 5, 13
-- seconds between two shots of one figure: quick, for the bunker to wear within the scene
local PAUSE = 0.5

math.randomseed(5)

-- seen from the middle of the picture: columns away from the camera are below 0, rows to the left are
local function node(column, row) return WIDTH / 2 + column + (WIDTH / 2 + row) * WIDTH end
local function after(seconds, call) LuaAssistantCommonUtil.CallDelay(call, seconds) end

local function appear(owner, id, kind, count, column, row, name)
    local figures = {}
    for i = 1, count do figures[i] = i end
    Armies.Appear {
        owner = owner, id = id, side = owner == 1 and Side.own or Side.enemy, guild = owner, kind = kind, node = node(column, row), facing = { owner == 1 and -1 or 1, 0 },
        figures = figures, hp = HP, name = name, level = 2, power = HP,
    }
end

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
    after(PAUSE, function() fire(owner, kind, count, foe, foes, damage) end)
end

require 'Logic.Session'.player.id = 1
World2D.InitHexgonMap(WIDTH, WIDTH, 2.5)
after(0.2, function()
    MapMgr.Instance:CreateMapArea()
    DataCacheUtil.SetCurCtrlCamDatas(1, MapMgr.Instance.MainCamera)
    appear(1, 1, RIFLES, MEN, 0, -2, 'Rifles')
    appear(2, 1, RIFLES, 10, -4, -2, 'Raiders')
    appear(1, 2, RIFLES, 6, 1, 2, 'Guards')
    Buildings.Appear { owner = 1, id = 3, side = Side.own, guild = 1, kind = DEPOT, army = TANKS, node = node(-1, 1), hp = HP, most = HP }

    -- four stand at the corners of the yard, the others go inside
    local x, z = require 'Logic.World'.PlaceOf(node(-1, 1))
    Armies.Garrison(1, 2, x, z, { x + 2, 0, z - 2.4, x + 2.6, 0, z + 0.6, x + 0.4, 0, z + 2.8, x - 1.4, 0, z - 2.8, x, 0, z }, { 0, 0, -1, 1, 0, 0, 0, 0, 1, -1, 0, -1 }, false)

    after(DIG, function() Armies.UseBunker(1, 1, 'enter') end)
    after(FIRE, function()
        Armies.UseBunker(1, 1, 'fight', 2, 1)
        Armies.Fight(2, 1, 1, 1)
        fire(1, RIFLES, MEN, 2, 10, 20)
        fire(2, RIFLES, 10, 1, MEN, 10)
    end)
    after(LEAVE, function()
        isFighting = false
        Armies.Rest(2, 1)
        Armies.UseBunker(1, 1, 'leave')
    end)
end)
