-- Computes battles for developers who balance the armies. The client keeps the question and the answer in SimMgr, and calls RunFunc with
-- the name of a command.
-- Lists that come from the client are copies, so a changed list has to be assigned again.
local Armies = require 'GameData.Armies'
local Levels = require 'GameData.Levels'

-- Seconds after which a battle ends without a winner.
local LONGEST = 900
local SLOTS, FOES = 5, 3
local FIRST_LEVEL = 1

local Simulator = {}
local commands = {}

-- Returns the ids of all kinds of armies that have levels, in their order.
local function kinds()
    local list = {}
    for id in pairs(Levels) do list[#list + 1] = id end
    table.sort(list)
    return list
end

-- Fills all templates with values from the tables. Each template gets the next kind of army.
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

-- There is a single technology, the level of the armies.
function commands.UpdateTechOpts()
    local sim = SimMgr.Instance
    sim:ClearTechOpts()
    for level in ipairs(Levels[kinds()[1]]) do sim:AddTechOpt(1, level) end
end

-- Buffs and the effects of slots do not exist in this game yet.
function commands.UpdateBuffData() SimMgr.Instance:ClearBuffOpts() end
function commands.UpdateSlotEffects() SimMgr.Instance:ClearSlotBuffOpts() end

local function group(template, count)
    local kind = tonumber(template.armyId)
    return { kind = kind, count = count, hp = template.armyMxHp, damage = template.armyPower1, left = template.armyMxHp * count, strongAgainst = Levels[kind][FIRST_LEVEL].strongAgainst }
end

-- Returns a group for each slot, or false if the slot is empty. The ids are the numbers of the slots' templates.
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

-- Returns the damage that all living figures of a side do to a group in a second.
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

-- Lets both sides fire at the foremost group of the other side, second by second. Returns true if the first side wins, false if the other
-- one wins, and nil if nobody does.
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

-- Returns two lists with a number for each slot: the share of its hit points that is left, from 0 to 1, and how many figures have died.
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

-- Lets the attackers fight against the first three groups of the defenders, one after the other. They recover completely in between.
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

-- Developers may have changed the templates by hand. A battle uses the values of the templates in any case, so it is computed in the same
-- way.
commands.DoCustomSimulate = commands.DoSimulate
commands.DoCustomCampaignSimulate = commands.DoSimulate2

function Simulator.RunFunc(name)
    local run = commands[name] or error("the simulator knows no command '" .. name .. "'", 2)
    run()
end

return Simulator
