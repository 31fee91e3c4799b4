-- Computes battles for developers who balance the armies. The client keeps the question and the answer in SimMgr, and calls RunFunc with
-- the name of a command.
-- Lists that come from the client are copies, so a changed list has to be assigned again.
local Armies = require 'GameData.Armies'
local Levels = require 'GameData.Levels'

-- Seconds after which a battle ends without a winner.
local LONGEST = 900
-- Number of slots of each side. A slot holds a group of equal figures, or nothing.
local SLOTS = 5
-- Number of groups that the attackers of a campaign meet one after the other.
local CAMPAIGN_FOES = 3
local FIRST_LEVEL = 1

local Simulator = {}
local commands = {}

-- Returns the ids of all kinds of armies that have levels, in their order.
local function sortedKinds()
    local kinds = {}
    for id in pairs(Levels) do kinds[#kinds + 1] = id end
    table.sort(kinds)
    return kinds
end

-- Fills all templates with values from the tables. Each template gets the next kind of army.
function commands.UpdateDatas()
    local templates = SimMgr.Instance.SimDatas
    local kinds = sortedKinds()
    for i, template in ipairs(templates) do
        local kind = kinds[(i - 1) % #kinds + 1]
        local level = Levels[kind][template.lv] or Levels[kind][FIRST_LEVEL]
        template.type = SimData.ESimType.Army
        template.tempId = i
        template.armyId = tostring(kind)
        template.armyName = level.name_debugLocalization
        template.armyMxHp = level.hp
        template.armyPower1 = level.damage
        template.armyWeaponId1 = tostring(Armies[kind].weapon or '')
    end
end

-- Offers the levels of the armies, which are the only technology in this game.
function commands.UpdateTechOpts()
    local sim = SimMgr.Instance
    sim:ClearTechOpts()
    local firstKind = sortedKinds()[1]
    for level in ipairs(Levels[firstKind]) do sim:AddTechOpt(1, level) end
end

-- Buffs and the effects of slots do not exist in this game yet.
function commands.UpdateBuffData() SimMgr.Instance:ClearBuffOpts() end
function commands.UpdateSlotEffects() SimMgr.Instance:ClearSlotBuffOpts() end

-- Returns a number of equal figures that fight together.
local function createGroup(template, count)
    local kind = tonumber(template.armyId)
    return {
        kind = kind,
        count = count,
        hp = template.armyMxHp,
        damage = template.armyPower1,
        hpLeft = template.armyMxHp * count,
        strongAgainst = Levels[kind][FIRST_LEVEL].strongAgainst,
    }
end

-- Returns a group for each slot, or false if the slot is empty. The ids are the numbers of the slots' templates.
local function createSide(templates, ids, counts)
    local groups = {}
    for slot = 1, SLOTS do
        local template = templates[ids[slot]]
        local hasGroup = template and counts[slot] > 0
        groups[slot] = hasGroup and createGroup(template, counts[slot]) or false
    end
    return groups
end

-- Returns the first group with living figures, or nil.
local function foremost(groups)
    for slot = 1, SLOTS do
        if groups[slot] and groups[slot].hpLeft > 0 then return groups[slot] end
    end
end

local function isStrongAgainst(group, target)
    for _, kind in ipairs(group.strongAgainst) do
        if kind == target.kind then return true end
    end
    return false
end

-- Returns the damage that all living figures of a side do to a group in a second.
local function damageTo(target, groups)
    local sum = 0
    for _, group in ipairs(groups) do
        if group and group.hpLeft > 0 then
            local livingCount = math.ceil(group.hpLeft / group.hp)
            local factor = isStrongAgainst(group, target) and 2 or 1
            sum = sum + livingCount * group.damage * factor
        end
    end
    return sum
end

-- Lets both sides fire at the foremost group of the other side, second by second. Returns true if the first side wins, false if the other
-- one wins, and nil if nobody does.
local function fight(firstSide, secondSide)
    for _ = 1, LONGEST do
        local firstTarget = foremost(firstSide)
        local secondTarget = foremost(secondSide)
        if not firstTarget or not secondTarget then
            if firstTarget == secondTarget then return nil end
            return firstTarget ~= nil
        end
        -- Both sides fire at the same time, so compute both damages before either side loses figures.
        local firstDamage = damageTo(firstTarget, secondSide)
        local secondDamage = damageTo(secondTarget, firstSide)
        firstTarget.hpLeft = math.max(0, firstTarget.hpLeft - firstDamage)
        secondTarget.hpLeft = math.max(0, secondTarget.hpLeft - secondDamage)
    end
end

-- Returns two lists with a number for each slot: the share of its hit points that is left, from 0 to 1, and how many figures have died.
local function losses(groups)
    local hpShares, deadCounts = {}, {}
    for slot = 1, SLOTS do
        local group = groups[slot]
        hpShares[slot] = group and group.hpLeft / (group.hp * group.count) or 0
        deadCounts[slot] = group and group.count - math.ceil(group.hpLeft / group.hp) or 0
    end
    return hpShares, deadCounts
end

function commands.DoSimulate()
    local sim = SimMgr.Instance
    local request, result = sim.SimReq, sim.SimRes
    local attackers = createSide(sim.SimDatas, request.attackTempIds, request.attackNums)
    local defenders = createSide(sim.SimDatas, request.defendTempIds, request.defendNums)
    local haveAttackersWon = fight(attackers, defenders)
    result.attackWin = haveAttackersWon == true and 1 or 0
    result.defendWin = haveAttackersWon == false and 1 or 0
    result.attackHp, result.attackDead = losses(attackers)
    result.defendHp, result.defendDead = losses(defenders)
end

-- Lets the attackers fight against the first three groups of the defenders, one after the other. They recover completely in between.
function commands.DoSimulate2()
    local sim = SimMgr.Instance
    local request, result = sim.SimReq, sim.SimRes2
    local foeWins, foeHpShares = {}, {}
    local smallestHpShare = 1
    for foe = 1, CAMPAIGN_FOES do
        local attackers = createSide(sim.SimDatas, request.attackTempIds, request.attackNums)
        -- Of the defenders, only this group takes part.
        local counts = { 0, 0, 0, 0, 0 }
        counts[foe] = request.defendNums[foe]
        local defenders = createSide(sim.SimDatas, request.defendTempIds, counts)
        foeWins[foe] = fight(attackers, defenders) == false and 1 or 0
        foeHpShares[foe] = losses(defenders)[foe]

        local hpLeft, fullHp = 0, 0
        for _, group in ipairs(attackers) do
            if group then
                hpLeft = hpLeft + group.hpLeft
                fullHp = fullHp + group.hp * group.count
            end
        end
        if fullHp > 0 then smallestHpShare = math.min(smallestHpShare, hpLeft / fullHp) end
    end
    result.foeWin = foeWins
    result.foeHp = foeHpShares
    result.playerHp = smallestHpShare
    result.playerWin = foeWins[1] + foeWins[2] + foeWins[3] == 0 and 1 or 0
    result.levelMonster = request.levelMonster
end

-- The client sends these commands if developers have changed the templates by hand. All battles read their values from the templates, so no
-- other code is needed.
commands.DoCustomSimulate = commands.DoSimulate
commands.DoCustomCampaignSimulate = commands.DoSimulate2

function Simulator.RunFunc(name)
    local run = commands[name] or error("the simulator knows no command '" .. name .. "'", 2)
    run()
end

return Simulator
