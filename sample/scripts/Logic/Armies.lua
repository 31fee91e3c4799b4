-- Shows armies on the map. A server decides what happens in the war, or the script of a developer scene. Other scripts report it here, and
-- the client shows it.
-- An army is named by the id of its owner and its own number. Its figures are numbered within the army. A way is a list of nodes.
local Kinds = require 'GameData.Kinds'
local Known = require 'Utils.Known'
local Resources = require 'GameData.Resources'
local ServerTime = require 'Logic.ServerTime'
local Tasks = require 'Utils.Tasks'
local World = require 'Logic.World'
local row = require 'Logic.Config.Row'

local Side = Kinds.Side

-- Values that the client expects as arguments.
local ARMY_UNIT = 2
local NO_MONSTER = -1
local SKILL_RECOVERS = 1
local RELOADING_BEGINS = 1
local RELOADING_ENDS = 2
local WHOLE_ARMY = 'army_default_unit'

-- Percent of its strength that a resting army regains per second. The client lets figures glow while they recover. The server reports how
-- much they really regain, so any number above 0 will do here.
local RECOVERY = 0.001

-- An army that is shown farther than this from its node is moved there.
local FAR_FROM_NODE = 4
-- A figure that is nearer than this to its place has arrived. The client's own distance grows with the size of a figure, which would let
-- vehicles halt inside of each other.
local NEAR_PLACE = 0.5

local FIGURES = 'assets/trelm/hotfixresources/instancedunits/'
local MODELS = { 'rifleman', 'tank', 'tankdestroyer', 'rocketcarrier', 'selfpropelledgun', 'fieldgun', 'truck' }

-- Colours of the armies' names, by side.
local NAME_COLOURS = {
    [Side.own] = Color.New(0.949, 0.812, 0.478),
    [Side.enemy] = Color.New(0.961, 0.557, 0.463),
    [Side.ally] = Color.New(0.612, 0.812, 0.910),
    [Side.nobody] = Color.New(0.847, 0.824, 0.745),
}

local Armies = {
    -- Called with an army's owner and number when its last figure has died.
    OnDead = function() end,
}

-- All armies, by owner and number.
local armies = {}
-- Armies whose last figure has died since the last step.
local fallenArmies = {}

local function find(owner, id) return armies[owner] and armies[owner][id] end

-- Returns the id of the army's kind. It depends on the side, because each side has figures in its own colours.
local function kindOf(army) return army.side * 100 + army.kind end

local function updateFigures(army, figures, hps, isBattle)
    army.unit:UpdateCombatTroop(army.level or 1, figures, hps, isBattle, ServerTime.Now(), Vector3.New())
    for _, figure in ipairs(army.troop.m_units) do figure.fNearbyDist = NEAR_PLACE end
end

-- Loads everything that battles need, while a loading screen is open. Otherwise the game would stop for a moment when the first armies come
-- into view.
function Armies.Prepare()
    for name in pairs(Resources) do ResourcesUtil.WarmUpGameRes(name) end
    for _, model in ipairs(MODELS) do ResourcesUtil.WarmUpAsset(FIGURES .. model .. '.prefab') end
end

-- Continues in the next frame if this frame has no time left. Returns false if the army has been removed in the meantime.
local function pauseAndCheck(army)
    Tasks.Pause()
    return find(army.owner, army.id) == army
end

local function createUnit(army, position)
    local unit = DataCacheUtil.CreateBaseUnit(ARMY_UNIT)
    unit:SetOwnerIdAndUniqueId(army.owner, army.id)
    unit:CreateTickGroup()
    unit:CreateMovePathIds()
    MapUnitUtil.AddUnitFromLua(army.owner, army.id, unit)
    -- The army is neither a monster nor the monster of an alliance.
    unit:SetMonsterData(false, NO_MONSTER, false)
    unit:SetGuild(army.guild or army.owner)
    unit:SetObjPos(position)
    unit:SetState(EArmyState.Idle, false)
    unit._fwdDir = army.facing and Vector3.New(army.facing[1], 0, army.facing[2]) or Vector3.New(0, 0, 1)
    unit.SinglePower = army.power or 0
    unit:CreateArmyCombatTroop(position)
    unit:SetAreaId(army.node)
    return unit
end

-- Puts an army on the map. Its fields are:
--   owner, id                  id of the owner, and number of the army
--   side, guild                relation of the owner to the player (Kinds.Side); armies of the same guild do not fight each other
--   kind                       a row of GameData/Armies
--   x, z or node, facing       where it stands, and the direction { x, z } in which it looks
--   figures, hps               numbers of its figures, and hit points that each has left (nil if nobody is hurt)
--   hp                         hit points of an unhurt figure
--   size                       number of figures at full strength, if some are missing
--   name, level, power, range  shown on its sign, which an army without a name does not have; range is the range of guns
--   stars, monster             also for the sign: a text like '7.1', and the level of a horde that belongs to nobody
function Armies.Appear(army)
    local owner, id = army.owner, army.id
    local kind = row('Armies', kindOf(army))
    local mesh = row('Meshes', kind.meshes[1] or 0)
    if find(owner, id) then Armies.Leave(owner, id) end
    if army.node then
        army.x, army.z = World.PlaceOf(army.node)
    else
        army.node = World.NodeAt(army.x, army.z)
    end

    local unit = createUnit(army, Vector3.New(army.x, 0, army.z))
    local troop = unit:GetBindedTroop()
    troop:InitCreateUnits(army.range or 0, WHOLE_ARMY, army.size or #army.figures, army.hp, kindOf(army), mesh and mesh.type or 0)
    -- The second speed is for armies that are slowed down.
    troop:SetServerMoveSpeed(kind.speed, kind.speed / 2)
    troop:SetDefaultMoveSpeed()
    army.unit = unit
    army.troop = troop
    army.speed = kind.speed
    army.isComplete = false
    armies[owner] = armies[owner] or {}
    armies[owner][id] = army

    if not pauseAndCheck(army) then return end
    if army.name then
        -- The first "true" shows the name. The second one updates the depth of the sign in each frame, because armies move.
        local level, stars = army.level or 1, army.stars or ''
        troop:InitHeadBar(army.name, army.monster or 0, kind.icon, army.side, true, level, stars, NAME_COLOURS[army.side], true)
    end

    if not pauseAndCheck(army) then return end
    updateFigures(army, army.figures, army.hps or {}, false)
    troop:PostInitUnits(NO_MONSTER)
    unit:OnCreated()
    unit:SetDeadNotify(true)
    army.isComplete = true
end

-- Removes an army from the map, with all its figures.
function Armies.Leave(owner, id)
    local army = find(owner, id)
    if not army then return end
    armies[owner][id] = nil
    -- Removing an army is no death. Without this call the client would report one, which would remove the next army with the same number.
    army.unit:SetDeadNotify(false)
    MapUnitUtil.RemoveUnitFromLua(owner, id)
end

function Armies.Clear()
    for owner, ownedArmies in pairs(armies) do
        for id in pairs(ownedArmies) do Armies.Leave(owner, id) end
    end
end

-- Returns the army's position on the ground, or nothing if it is not on the map.
function Armies.PlaceOf(owner, id)
    local army = find(owner, id)
    if army then return army.x, army.z end
end

-- Marks an army as chosen by the player, or removes the mark.
function Armies.Mark(owner, id, isChosen)
    local army = find(owner, id)
    if army then army.unit.isArmySelected = isChosen end
end

function Armies.ShowSign(owner, id, isShown)
    local army = find(owner, id)
    if army then army.troop:SetHeadBarEnable(isShown) end
end

-- Lets an army march along a way, even in the middle of a fight.
function Armies.March(owner, id, way, speed)
    local army = find(owner, id)
    if not army then return end
    army.way = way
    army.next = 1
    army.speed = speed or row('Armies', kindOf(army)).speed
    army.unit:UpdateRecoverSpeed(0)
    army.unit:SetState(EArmyState.Move, false)
    army.unit._movePathIds = way
    army.troop:SetMoveSpeed(army.speed)
    army.troop:ChangeStateToMove(way, true)
end

-- Tells on which node an army is. If the army is shown far away from there, for example because its march was reported late, it is moved to
-- the node at once.
function Armies.Place(owner, id, node)
    local army = find(owner, id)
    if not army then return end
    local x, z = World.PlaceOf(node)
    army.node = node
    local squaredDistance = (army.x - x) ^ 2 + (army.z - z) ^ 2
    if squaredDistance < FAR_FROM_NODE ^ 2 then return end
    army.way = nil
    army.x, army.z = x, z
    army.unit:SetAreaId(node)
    army.troop:Teleport(Vector3.New(x, 0, z), false)
end

function Armies.Halt(owner, id)
    local army = find(owner, id)
    if not army then return end
    army.way = nil
    army.unit:SetState(EArmyState.Idle, false)
    army.troop:ChangeStateToIdle()
end

-- Puts an army into the middle of its node, where an emplacement is built. Also tells the unit which node this is, because the client
-- cannot find the node by itself while the player looks at another map.
local function moveToMiddleOfNode(army)
    army.way = nil
    army.x, army.z = World.PlaceOf(army.node)
    army.unit:SetAreaId(army.node)
    army.unit:SetObjPos(Vector3.New(army.x, 0, army.z))
end

-- Lets an army fight another one. The last parameter is the time that towed guns need to reach their places and unfold. All other armies
-- fire at once, without this parameter.
function Armies.Fight(owner, id, targetOwner, targetId, seconds)
    local army = find(owner, id)
    if not army then return end
    -- Halt the figures first. Otherwise they would walk to the end of their way.
    if army.way then army.troop:ChangeStateToIdle() end
    army.way = nil
    if seconds then moveToMiddleOfNode(army) end
    army.unit:SetState(EArmyState.Attack, true)
    army.unit:AddBattleTarget(targetOwner, targetId)
    for _, figure in ipairs(army.figures) do army.unit:InitUnitEnterTime(figure, seconds or 0) end
    army.troop:ChangeStateToAttack()
end

-- Ends an army's fight. Hits that were reported before are still shown.
function Armies.Rest(owner, id)
    local army = find(owner, id)
    if army then army.unit:SetState(EArmyState.Idle, false) end
end

function Armies.Aim(owner, id, figure, targetOwner, targetId, targetFigure)
    local army = find(owner, id)
    if army then army.unit:AttackSwitchTarget(figure, targetOwner, targetId, targetFigure) end
end

-- Reports that a figure has hit another one. The fields of the hit are:
--   figure, weapon                     the figure that has fired, and its weapon
--   targetOwner, targetId, target      the army and its figure that were hit; without target, the shot only causes splash damage
--   left, isKill, isPierced            hit points that the target has left, whether it dies, and whether its armour was pierced
--   splash, deaths                     splash damage to each figure of the target's army, and the figures that die of it
function Armies.Hit(owner, id, hit)
    local army = find(owner, id)
    if not army then return end
    if hit.target then
        army.unit:AddBattleDamage(
            hit.figure, hit.weapon, hit.targetOwner, hit.targetId, hit.target, hit.left,
            hit.splash or 0, hit.isKill or false, hit.isPierced or false, hit.deaths)
    else
        army.unit:AddBattleAoe(hit.figure, hit.weapon, hit.targetOwner, hit.targetId, 0, hit.splash, hit.deaths)
    end
end

-- Reports that a weapon with many shots begins to reload, or has finished.
function Armies.Reload(owner, id, figure, weapon, isBegun)
    local army = find(owner, id)
    if army then army.unit:AddBattleReloading(figure, weapon, isBegun and RELOADING_BEGINS or RELOADING_ENDS) end
end

-- Reports all living figures of an army and their hit points. Missing figures have died, and new ones join the army. Outside of fights the
-- army then recovers until it marches.
function Armies.Count(owner, id, figures, hps)
    local army = find(owner, id)
    if not army then return end
    updateFigures(army, figures, hps, army.unit.IsBattle)
    army.unit:UpdateRecoverSpeed(RECOVERY)
end

-- Lets towed guns unfold and dig in on the nearest node. This takes a number of seconds, or 0 if they had already finished when the player
-- first saw them.
function Armies.DigIn(owner, id, seconds)
    local army = find(owner, id)
    if not army then return end
    moveToMiddleOfNode(army)
    army.unit:SetState(EArmyState.Idle, false)
    -- The arguments are the remaining time, the whole time, which the client ignores, and whether the guns had already finished.
    army.troop:ChangeStateToEntrenchment(seconds, seconds, seconds == 0)
    if seconds > 0 then return end
    -- The first update digs the guns in, the second one builds the emplacement around them.
    for _ = 1, 2 do army.unit:Update() end
    army.troop:ChangeStateToIdle()
end

-- Orders for infantry with a bunker: build the bunker and go inside, wait there, fight from inside, and leave it.
local BUNKER_ORDERS = Known('Armies.UseBunker', {
    enter = { state = EArmyState.Bunker_Transfer_In, method = 'ChangeStateToBunkerIn' },
    wait = { state = EArmyState.Bunker_Idle, method = 'ChangeStateToBunkerIdle' },
    fight = { state = EArmyState.Bunker_Attack, method = 'ChangeStateToBunkerAttack' },
    leave = { state = EArmyState.Bunker_Transfer_Out, method = 'ChangeStateToBunkerOut' },
})

-- Gives infantry one of the orders above, by its name. The target is only needed for a fight.
function Armies.UseBunker(owner, id, orderName, targetOwner, targetId)
    local army = find(owner, id)
    local order = BUNKER_ORDERS[orderName]
    if not army then return end
    army.way = nil
    army.unit:SetState(order.state, orderName == 'fight')
    if targetOwner then army.unit:AddBattleTarget(targetOwner, targetId) end
    local changeState = army.troop[order.method]
    changeState(army.troop)
end

-- Sends each figure of an army to its own place around the middle of a garrison (x and z). Figures without a place of their own go to the
-- last place and disappear there. The lists of places and directions contain x, y and z of one figure after the other. If isThere is true,
-- the figures do not walk but are there at once.
function Armies.Garrison(owner, id, x, z, places, directions, isThere)
    local army = find(owner, id)
    if not army then return end
    army.way = nil
    army.x, army.z = x, z
    army.unit:SetObjPos(Vector3.New(x, 0, z))
    army.unit:SetState(EArmyState.Garrison, false)
    army.troop:ChangeStateToGarrison(places, directions, isThere)
end

-- Gives an army an officer. If the officer has just used the skill, the last two parameters tell how long it still has to recover, and how
-- long it has to recover after each use. Both are in milliseconds.
function Armies.Appoint(owner, id, officer, skill, timeLeft, wholeTime)
    local army = find(owner, id)
    -- 1 stands for the main officer. The client does not use the number after SKILL_RECOVERS.
    if army then army.unit:UpdateOfficer(1, officer, skill, SKILL_RECOVERS, 0, timeLeft or 0, wholeTime or 0, '') end
end

-- Lets an officer strike another army. Each of its figures loses the damage, and some of them die.
function Armies.Strike(owner, id, officer, targetOwner, targetId, damage, deaths)
    local army = find(owner, id)
    local target = MapUnitUtil.GetUnit(targetOwner, targetId)
    if army and target then army.unit:AddOfficerSkillDamage(officer, target, damage, deaths) end
end

function Armies.Heal(owner, id, officer, targetOwner, targetId, hp)
    local army = find(owner, id)
    local target = MapUnitUtil.GetUnit(targetOwner, targetId)
    if army and target then army.unit:AddOfficerSkillHpChange(officer, target, hp) end
end

-- Moves an army along its way, as far as it gets in this frame.
local function follow(army, delta)
    local distanceLeft = army.speed * delta
    while army.way and distanceLeft > 0 do
        local nextNode = army.way[army.next]
        local x, z = World.PlaceOf(nextNode)
        local dx, dz = x - army.x, z - army.z
        local distance = math.sqrt(dx * dx + dz * dz)
        if distance > distanceLeft then
            army.x = army.x + dx / distance * distanceLeft
            army.z = army.z + dz / distance * distanceLeft
            break
        end
        army.node = nextNode
        army.unit:SetAreaId(nextNode)
        army.x, army.z = x, z
        distanceLeft = distanceLeft - distance
        army.next = army.next + 1
        if army.next > #army.way then
            army.way = nil
            army.unit:SetState(EArmyState.Idle, army.unit.IsBattle)
        end
    end
    army.unit:SetObjPos(Vector3.New(army.x, 0, army.z))
end

-- Called once per frame.
function Armies.Step(delta)
    for _, ownedArmies in pairs(armies) do
        for _, army in pairs(ownedArmies) do
            if army.way then follow(army, delta) end
            if army.isComplete then army.unit:Update() end
        end
    end
    while #fallenArmies > 0 do
        local army = table.remove(fallenArmies)
        -- By now there may be another army with the same number, which has to stay.
        if find(army.owner, army.id) == army then
            Armies.Leave(army.owner, army.id)
            Armies.OnDead(army.owner, army.id)
        end
    end
end

-- Called when the client has shown the death of an army's last figure. The client is still updating that army, so it is removed later, in
-- Step.
function Armies.OnTroopDead(owner, id) fallenArmies[#fallenArmies + 1] = find(owner, id) end

return Armies
