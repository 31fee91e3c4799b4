-- Works out battles for who balances them. The client keeps what is asked and answered in SimMgr, and calls RunFunc by the names of its commands.
-- Lists that come from the client are copies: what is changed in them is written back.
local Armies = require 'GameData.Armies'
local Levels = require 'GameData.Levels'

-- A battle that lasts longer has no winner.
local LONGEST = 900
local SLOTS, FOES = 5, 3
local FIRST_LEVEL = 1

local Simulator = {}
local commands = {}

-- The kinds that have levels, in their order.
local function kinds()
    local list = {}
    for id in pairs(Levels) do list[#list + 1] = id end
    table.sort(list)
    return list
end

-- Fills all templates from the tables, each with the next kind of army.
function commands.UpdateDatas()
    local templates, list = SimMgr.Instance.SimDatas, kinds()
    for i, template in ipairs(templates) do
        local kind = list[(i - 1) % #list + 1]
        local level = Levels[kind][template.lv] or Levels[kind][FIRST_LEVEL]
        template.type, template.tempId, template.armyId = SimData.ESimType.Army, i, tostring(kind)
        template.armyName, template.armyMxHp, template.armyPower1 = level.name_debugLocalization, level.hp, level.damage
        template.armyWeaponId1 = tostring(Armies[kind].weapon or '')
    end
end

-- There is one technology, the level of the armies.
function commands.UpdateTechOpts()
    local sim = SimMgr.Instance
    sim:ClearTechOpts()
    for level in ipairs(Levels[kinds()[1]]) do sim:AddTechOpt(1, level) end
end

-- Nothing here has effects yet.
function commands.UpdateBuffData() SimMgr.Instance:ClearBuffOpts() end
function commands.UpdateSlotEffects() SimMgr.Instance:ClearSlotBuffOpts() end

local function group(template, count)
    local kind = tonumber(template.armyId)
    return { kind = kind, count = count, hp = template.armyMxHp, damage = template.armyPower1, left = template.armyMxHp * count, strongAgainst = Levels[kind][FIRST_LEVEL].strongAgainst }
end

-- By the numbers of their templates; an empty slot has none.
local function side(templates, ids, counts)
    local groups = {}
    for slot = 1, SLOTS do
        local template = templates[ids[slot]]
        groups[slot] = template and counts[slot] > 0 and group(template, counts[slot]) or false
    end
    return groups
end

local function front(groups)
    for slot = 1, SLOTS do
        if groups[slot] and groups[slot].left > 0 then return groups[slot] end
    end
end

-- What all figures that still stand do to one group in a second.
local function damage(groups, target)
    local sum = 0
    for _, each in ipairs(groups) do
        if each and each.left > 0 then
            local factor = 1
            for _, kind in ipairs(each.strongAgainst) do
                if kind == target.kind then factor = 2 end
            end
            sum = sum + math.ceil(each.left / each.hp) * each.damage * factor
        end
    end
    return sum
end

-- Both sides fire at the foremost group of the other, second by second. True when the first side wins, nil where nobody does.
local function fight(one, other)
    for _ = 1, LONGEST do
        local mine, theirs = front(one), front(other)
        if not mine or not theirs then
            if mine == theirs then return nil end
            return mine ~= nil
        end
        local hurt = damage(other, mine)
        theirs.left = math.max(0, theirs.left - damage(one, theirs))
        mine.left = math.max(0, mine.left - hurt)
    end
end

-- What is left of each group from 0 to 1, and how many figures have fallen.
local function losses(groups)
    local hp, dead = {}, {}
    for slot = 1, SLOTS do
        local each = groups[slot]
        hp[slot] = each and each.left / (each.hp * each.count) or 0
        dead[slot] = each and each.count - math.ceil(each.left / each.hp) or 0
    end
    return hp, dead
end

function commands.DoSimulate()
    local sim = SimMgr.Instance
    local request, result, templates = sim.SimReq, sim.SimRes, sim.SimDatas
    local attack, defend = side(templates, request.attackTempIds, request.attackNums), side(templates, request.defendTempIds, request.defendNums)
    local isWon = fight(attack, defend)
    result.attackWin, result.defendWin = isWon == true and 1 or 0, isWon == false and 1 or 0
    result.attackHp, result.attackDead = losses(attack)
    result.defendHp, result.defendDead = losses(defend)
end

-- The attackers meet the first foes one after the other, and recover in between.
function commands.DoSimulate2()
    local sim = SimMgr.Instance
    local request, result, templates = sim.SimReq, sim.SimRes2, sim.SimDatas
    local foeWin, foeHp, least = {}, {}, 1
    for foe = 1, FOES do
        local attack, counts = side(templates, request.attackTempIds, request.attackNums), { 0, 0, 0, 0, 0 }
        counts[foe] = request.defendNums[foe]
        local defend = side(templates, request.defendTempIds, counts)
        foeWin[foe] = fight(attack, defend) == false and 1 or 0
        foeHp[foe] = losses(defend)[foe]
        local left, whole = 0, 0
        for _, each in ipairs(attack) do
            if each then left, whole = left + each.left, whole + each.hp * each.count end
        end
        if whole > 0 then least = math.min(least, left / whole) end
    end
    result.foeWin, result.foeHp, result.playerHp = foeWin, foeHp, least
    result.playerWin = foeWin[1] + foeWin[2] + foeWin[3] == 0 and 1 or 0
    result.levelMonster = request.levelMonster
end

-- Templates may have been changed by hand: their numbers count in any case.
commands.DoCustomSimulate = commands.DoSimulate
commands.DoCustomCampaignSimulate = commands.DoSimulate2

function Simulator.RunFunc(name)
    local run = commands[name] or error("the simulator knows no command '" .. name .. "'", 2)
    run()
end

return Simulator
