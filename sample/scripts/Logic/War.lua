-- Turns the server's messages about the war into orders for the armies on the map.
local Armies = require 'Logic.Armies'
local ArmyKinds = require 'GameData.Armies'
local Buildings = require 'Logic.Buildings'
local Known = require 'Utils.Known'
local Land = require 'Logic.Land'
local Session = require 'Logic.Session'
local World = require 'Logic.World'

-- Seconds after which no shot can still be in the air.
local LAST_SHOT = 8

-- An army counts as arrived within this distance of its goal. Where somebody stands in the way, or a village, it halts up to four nodes
-- beside the goal, and a node is 5 wide.
local ARRIVAL_DISTANCE = 21

-- The guild of the player and all allies.
local FRIENDS_GUILD = 1
-- Buildings defend themselves with the weapons of this row of GameData/Armies.
local DEFENDING_ARMY = 2

-- In the server's messages, kinds above this number are buildings.
local LAST_ARMY_KIND = 50

-- The names of the officers, by the number of their skill.
local OFFICERS = { 'Vera', 'Noor' }

local War = {
    -- The states of an army, with the server's numbers.
    State = Known('War.State', { waiting = 0, marching = 1, fighting = 2, retreating = 3, dugIn = 4 }),
    Relation = require('GameData.Kinds').Side,
    -- All armies by their numbers, as the server has described them.
    armies = {},
    -- The nodes to which the player has sent armies, by the same numbers. They are kept while the player is away from the map.
    goals = {},
    -- Called with an army whenever something about it has changed.
    OnChange = function() end,
    -- Called with an army that has arrived where the player has sent it.
    OnArrived = function() end,
    -- Set while the player chooses a target. It is called with what the player touches.
    chooseTarget = nil,
}

local selected

-- Marks an army as chosen, in place of the previous one.
function War.Select(army)
    if selected then Armies.Mark(selected.side, selected.id, false) end
    selected = army
    if army then Armies.Mark(army.side, army.id, true) end
end

-- Called when the server has refused the order for the chosen army. Without a goal, its next halt is not reported as an arrival.
function War.ForgetGoal()
    if selected then War.goals[selected.id] = nil end
end

-- Returns true for the sides that the player can attack.
function War.IsFoe(side) return side.relation == War.Relation.enemy or side.relation == War.Relation.nobody end

-- Updates whether the player sees an army. Enemies are only seen in uncovered land.
local function updateVisibility(army)
    local x, z = Armies.PlaceOf(army.side, army.id)
    if not x then return end
    local node = World.Shown():GetNodeCoord(x, z)
    army.isSeen = not War.IsFoe(army.owner) or FogOfWarUtil.GetAreaFogData(node.x, node.y) == 1
    Armies.ShowSign(army.side, army.id, army.isSeen)
end

-- Updates which armies the player sees. Called now and then, because armies march and the fog opens.
function War.LookAround()
    for _, army in pairs(War.armies) do updateVisibility(army) end
end

-- Returns the numbers of the living figures, and the hit points that each has left.
local function livingFigures(hps)
    local figures, livingHps = {}, {}
    for figure, hp in ipairs(hps) do
        if hp > 0 then
            figures[#figures + 1] = figure
            livingHps[#livingHps + 1] = hp
        end
    end
    return figures, livingHps
end

-- Returns the speed that an army needs, from where it is shown now, to arrive at the same time as on the server.
local function speedFor(army, march)
    local x, z = Armies.PlaceOf(army.side, army.id)
    -- A building is no army on the map, and does not march.
    if not x then return end
    local length = 0
    for _, node in ipairs(march.way) do
        local nextX, nextZ = World.PlaceOf(node)
        length = length + math.sqrt((nextX - x) ^ 2 + (nextZ - z) ^ 2)
        x, z = nextX, nextZ
    end
    local seconds = math.max(march.milliseconds / 1000, 0.1)
    return length / seconds
end

-- Returns how far one node is from another on the ground, along x and along z.
local function offsetBetween(from, to)
    local fromX, fromZ = World.PlaceOf(from)
    local toX, toZ = World.PlaceOf(to)
    return toX - fromX, toZ - fromZ
end

local function hasReached(army, goal)
    if not goal then return false end
    local x, z = offsetBetween(army.node, goal)
    return x ^ 2 + z ^ 2 < ARRIVAL_DISTANCE ^ 2
end

-- Changes what an army does, and whom it fights. Infantry leaves its bunker for that. A building that nobody attacks any more stops
-- fighting.
local function changeState(army, state, target)
    local previousTarget = army.target
    local leavesBunker = army.state == War.State.dugIn and state ~= army.state
    if leavesBunker then Armies.UseBunker(army.side, army.id, 'leave') end
    army.state = state
    army.target = target
    if target and target.isBuilding then Buildings.SetFighting(target.side, target.id, true) end

    if not previousTarget or previousTarget == target or not previousTarget.isBuilding then return end
    for _, other in pairs(War.armies) do
        if other.target == previousTarget then return end
    end
    Buildings.SetFighting(previousTarget.side, previousTarget.id, false)
end

-- Handles a message about an army. The message is ignored if the army does not exist any more, or if the player has left the map.
local function hear(name, handle)
    Session.Hear(name, function(message)
        local army = War.armies[message.army]
        if not World.Shown() or not army then
            return DebugUtil.LogI(("Ignored the message '%s' for army %d, which is not on the map any more."):format(name, message.army))
        end
        handle(army, message)
        War.OnChange(army)
    end)
end

-- Shows a building that the server has described.
local function showBuilding(building, side, guild, hpLeft)
    Buildings.Leave(side.id, building.id)
    Buildings.Appear {
        owner = side.id,
        id = building.id,
        side = side.relation,
        guild = guild,
        kind = building.kind - LAST_ARMY_KIND,
        army = DEFENDING_ARMY,
        node = building.node,
        hp = hpLeft,
        most = building.hp,
    }
end

-- Shows an army that the server has described.
local function showArmy(army, side, guild, figures, hps)
    local x, z = offsetBetween(army.looksFrom, army.looksTo)
    local looksSomewhere = x ~= 0 or z ~= 0
    Armies.Appear {
        owner = side.id,
        id = army.id,
        side = side.relation,
        guild = guild,
        kind = army.kind,
        node = army.node,
        facing = looksSomewhere and { x, z } or nil,
        figures = figures,
        hps = hps,
        hp = army.hp,
        size = #army.hps,
        name = army.name,
        power = army.power,
        range = army.range,
    }
    local officer = OFFICERS[army.officer]
    if officer then Armies.Appoint(side.id, army.id, officer, army.officer) end
    if army.state == War.State.dugIn then
        Armies.UseBunker(side.id, army.id, 'wait')
    elseif army.isReady == 1 and ArmyKinds[army.kind].ready then
        Armies.DigIn(side.id, army.id, 0)
    end
end

Session.Hear('Army', function(army)
    local side = Land.sides[army.side]
    if not World.Shown() or not side then
        return DebugUtil.LogI(('Ignored army %d for a map that the player has left.'):format(army.id))
    end
    local figures, hps = livingFigures(army.hps)
    War.armies[army.id] = army
    army.owner = side
    army.isBuilding = army.kind > LAST_ARMY_KIND
    -- Armies of the same guild do not fight each other.
    local guild = War.IsFoe(side) and side.id or FRIENDS_GUILD
    if army.isBuilding then return showBuilding(army, side, guild, hps[1] or 0) end
    showArmy(army, side, guild, figures, hps)
    updateVisibility(army)
    War.OnChange(army)
end)

hear('Marches', function(army, march)
    changeState(army, march.state)
    army.isReady = 0
    army.arrives = TimeStampUtil.GetCurrentTime() + march.milliseconds / 1000
    Armies.March(army.side, army.id, march.way, speedFor(army, march))
end)

hear('Halts', function(army, halt)
    local previousState = army.state
    changeState(army, halt.state)
    army.node = halt.node
    Armies.Place(army.side, army.id, army.node)
    if army.state == War.State.dugIn then
        local wasDugIn = previousState == army.state
        Armies.UseBunker(army.side, army.id, wasDugIn and 'wait' or 'enter')
    elseif previousState == War.State.fighting then
        -- Do not stop its figures, because their last shots are still being shown.
        Armies.Rest(army.side, army.id)
    else
        Armies.Halt(army.side, army.id)
    end
    if hasReached(army, War.goals[army.id]) then War.OnArrived(army) end
    War.goals[army.id] = nil
end)

hear('Fights', function(army, fight)
    changeState(army, fight.state, War.armies[fight.target])
    army.node = fight.node
    Armies.Place(army.side, army.id, army.node)
    local target = army.target
    if not target then return end
    if army.state == War.State.dugIn then
        Armies.UseBunker(army.side, army.id, 'fight', target.side, target.id)
    else
        -- Only some kinds of armies need time to get ready. For all others this is nil.
        local secondsToGetReady = ArmyKinds[army.kind].ready
        if secondsToGetReady and army.isReady == 1 then secondsToGetReady = 0 end
        Armies.Fight(army.side, army.id, target.side, target.id, secondsToGetReady)
    end
end)

-- Returns the name of an army's officer, or an empty name if the server has not told who it is. The client shows the skill in both cases.
local function officerOf(army) return OFFICERS[army.officer] or '' end

-- A building has a single figure with the number 0.
local function figureOf(target, figure) return target.isBuilding and 0 or figure end

-- Takes the damage from the hit points of each figure of an army.
local function hurtAll(army, damage)
    for figure, hp in ipairs(army.hps) do army.hps[figure] = math.max(0, hp - damage) end
end

hear('Target', function(army, aim)
    local target = War.armies[aim.targetArmy]
    if target then Armies.Aim(army.side, army.id, aim.figure, target.side, target.id, figureOf(target, aim.target)) end
end)

hear('Hit', function(army, hit)
    local target = War.armies[hit.targetArmy]
    if not target then return end
    target.hps[hit.target] = hit.left
    hurtAll(target, hit.splash)
    Armies.Hit(army.side, army.id, {
        figure = hit.figure,
        weapon = hit.weapon,
        targetOwner = target.side,
        targetId = target.id,
        target = figureOf(target, hit.target),
        left = hit.left,
        isKill = hit.isKill == 1,
        splash = hit.splash,
        deaths = hit.deaths,
    })
    War.OnChange(target)
end)

hear('Reloading', function(army, reloading)
    Armies.Reload(army.side, army.id, reloading.figure, reloading.weapon, reloading.isBegun == 1)
end)

hear('Health', function(army, health)
    army.hps = health.hps
    Armies.Count(army.side, army.id, livingFigures(health.hps))
end)

hear('Strike', function(army, strike)
    local target = War.armies[strike.target]
    if not target then return end
    hurtAll(target, strike.damage)
    Armies.Strike(army.side, army.id, officerOf(army), target.side, target.id, strike.damage, strike.deaths)
    War.OnChange(target)
end)

hear('Heal', function(army, heal)
    local target = War.armies[heal.target]
    if not target then return end
    for figure, hp in ipairs(target.hps) do
        local isAlive = hp > 0
        target.hps[figure] = isAlive and math.min(target.hp, hp + heal.hp) or 0
    end
    Armies.Heal(army.side, army.id, officerOf(army), target.side, target.id, heal.hp)
    War.OnChange(target)
end)

-- Forgets a destroyed army. Its last figures fall when the client shows the last shots, which also removes the army from the map. If it is
-- still there after LAST_SHOT seconds, a message about a hit was missing, so remove it then.
hear('Gone', function(army)
    War.armies[army.id] = nil
    War.goals[army.id] = nil
    -- The army no longer has a target. If it was the last one to attack a building, this also ends the building's fight.
    changeState(army, army.state, nil)
    -- The ruin of a building stays on the map.
    if army.isBuilding then return end
    LuaAssistantCommonUtil.CallDelay(function()
        if not War.armies[army.id] then Armies.Leave(army.side, army.id) end
    end, LAST_SHOT)
end)

-- Removes all armies and buildings from the map.
function War.Clear()
    War.armies = {}
    selected = nil
    Armies.Clear()
    Buildings.Clear()
end

return War
