-- What guns do, one after the other: towed ones roll, unfold, dig in, fire, fold and leave. Howitzers and rockets fire beside them.
local Armies = require 'Logic.Armies'
local ArmyKinds = require 'GameData.Armies'
local Side = require('GameData.Kinds').Side

local TOWED, HOWITZER, ROCKETS, RIFLES = 3, 6, 8, 1
local WIDTH, HP = 64, 1000
local ROLL, DIG, FIRE = 6.5, 4, 9

math.randomseed(5)

-- seen from the middle of the picture: columns away from the camera are below 0, rows to the left are
local function node(column, row) return WIDTH / 2 + column + (WIDTH / 2 + row) * WIDTH end
local function after(seconds, call) LuaAssistantCommonUtil.CallDelay(call, seconds) end

local function appear(owner, id, kind, count, column, row, name, range)
    local figures = {}
    for i = 1, count do figures[i] = i end
    Armies.Appear {
        owner = owner, id = id, side = owner == 1 and Side.own or Side.enemy, guild = owner, kind = kind, node = node(column, row), facing = { owner == 1 and -1 or 1, 0 },
        figures = figures, hp = HP, name = name, level = 2, power = HP, range = range,
    }
end

-- Each of its figures hits somebody every few seconds, as long as it fights.
local isFiring = true
local function fire(id, kind, count, pause)
    if not isFiring then return end
    for figure = 1, count do
        local target = math.random(8)
        Armies.Aim(1, id, figure, 2, 1, target)
        Armies.Hit(1, id, { figure = figure, weapon = ArmyKinds[kind].weapon, targetOwner = 2, targetId = 1, target = target, left = HP - 100 })
    end
    after(pause, function() fire(id, kind, count, pause) end)
end

local function fight(id, kind, count, pause)
    Armies.Fight(1, id, 2, 1)
    fire(id, kind, count, pause)
end

require 'Logic.Session'.player.id = 1
World2D.InitHexgonMap(WIDTH, WIDTH, 2.5)
after(0.2, function()
    MapMgr.Instance:CreateMapArea()
    DataCacheUtil.SetCurCtrlCamDatas(2, MapMgr.Instance.MainCamera)
    appear(1, 1, TOWED, 2, 3, 0, 'Gunners', 16)
    appear(1, 2, HOWITZER, 2, 0, 2, 'Howitzers')
    appear(1, 3, ROCKETS, 2, 0, -3, 'Rockets')
    appear(2, 1, RIFLES, 8, -5, 0, 'Militia')
    Armies.Mark(1, 1, true)
    Armies.March(1, 1, { node(2, 0), node(1, 0), node(0, 0) })
    after(ROLL, function() Armies.DigIn(1, 1, DIG) end)
    after(ROLL + DIG, function()
        fight(1, TOWED, 2, 4)
        fight(2, HOWITZER, 2, 3)
        fight(3, ROCKETS, 2, 5)
    end)
    after(ROLL + DIG + FIRE, function()
        isFiring = false
        Armies.March(1, 1, { node(1, 0), node(2, -1), node(3, -2) })
    end)
end)
