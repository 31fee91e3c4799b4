-- Fills the client's record of a figure. The order of the calls matters, because the client looks up bones and clips in the meshes that
-- come first.
local row = require 'Logic.Config.Row'

local NONE = {}

-- Expected lengths of lists, for which the client reserves memory. A list may become longer.
local CREW_COUNT = 2
local TURRET_COUNT = 2
local CLIP_COUNT = 16

-- Passes the values of a list to the client one by one, if there is a list.
local function passList(id, create, add, values)
    if not values then return end
    create(id, #values)
    for _, value in ipairs(values) do add(id, value) end
end

local function fillDeath(id, death)
    passList(id, DataCacheUtil.CreateMeshDataAnimDeathWeights, DataCacheUtil.SetMeshDataAnimDeathWight, death.weights)
    passList(id, DataCacheUtil.CreateMeshDataAnimDeathFlyWeights, DataCacheUtil.SetMeshDataAnimDeathFlyWeight, death.flyWeights)
    passList(id, DataCacheUtil.CreateMeshDataDarkMoment, DataCacheUtil.SetMeshDataDarkMoment, death.dark)
    passList(id, DataCacheUtil.CreateDeathCameraShockDelays, DataCacheUtil.SetDeathCameraShockDelay, death.shakes)
    passList(id, DataCacheUtil.CreateMeshDataDeathRemoveDelay, DataCacheUtil.SetMeshDataDeathRemoveDelay, death.stays)
    passList(id, DataCacheUtil.CreateMeshDataDeathFxResIds1, DataCacheUtil.SetMeshDataDeathFxResId1, death.effects)
    passList(id, DataCacheUtil.CreateMeshDataDeathFxResIds2, DataCacheUtil.SetMeshDataDeathFxResId2, death.effectsWithoutWreck)
    passList(id, DataCacheUtil.CreateMeshDataDeathGroundStainsRes, DataCacheUtil.SetMeshDataDeathGroundStainsRes, death.stains)
    passList(id, DataCacheUtil.CreateMeshDataDeathParabolaVelocitys, DataCacheUtil.SetMeshDataDeathParabolaVelocity, death.speeds)
    passList(id, DataCacheUtil.CreateMeshDataDeathParabolaAngles, DataCacheUtil.SetMeshDataDeathParabolaAngle, death.angles)
    DataCacheUtil.SetMeshDataAnimDeathFlyProbability(id, death.flyProbability or 0)
    DataCacheUtil.SetDeathTurretResId(id, death.turret)
    DataCacheUtil.SetMeshDataDeathAngleRandom(id, death.spread or 0)
    DataCacheUtil.SetMeshDataDeathParabolaOtherData(id, death.gravity or 0, death.slide or 0, 0)
    local firstSink = death.sink or NONE
    local lastSink = death.lastSink or NONE
    DataCacheUtil.SetMeshDataDeathSinkDatas(
        id, lastSink.time or 0, lastSink.depth or 0, firstSink.after or 0, firstSink.time or 0, firstSink.depth or 0)
end

-- Fills the record of a figure. Its id is that of its row in GameData/Meshes.
return function(id, color)
    local mesh = row('Meshes', id)
    if not mesh then return end
    DataCacheUtil.CreateMeshNames(id, #mesh.meshes)
    DataCacheUtil.CreateMeshTypes(id, #mesh.meshes)
    for i, part in ipairs(mesh.meshes) do
        DataCacheUtil.SetMeshName(id, i - 1, part[1])
        DataCacheUtil.SetMeshTypeData(id, i - 1, part[2])
    end
    DataCacheUtil.SetUnitTypeId(id, mesh.type, mesh.truckArmy or 0, mesh.isTowedBackwards and 1 or 0, mesh.reloads and 1 or 0)
    DataCacheUtil.SetSpeed(id, mesh.acceleration, mesh.turn, mesh.fightTurn)
    DataCacheUtil.SetSize(id, mesh.size, mesh.repulsion, mesh.mass)
    DataCacheUtil.SetMeshScale(id, mesh.scale, mesh.effectScale)
    DataCacheUtil.SetUnitAudio(id, mesh.moving, nil)
    DataCacheUtil.PostInitMeshDataBasicDatas(id, color)

    DataCacheUtil.CreateMeshDataDummyPoints(id)
    for _, point in ipairs(mesh.points) do DataCacheUtil.SetMeshDataDummyPoint(id, point) end
    passList(id, DataCacheUtil.CreateMeshDataAttachments, DataCacheUtil.SetMeshDataAttachment, mesh.attachments)
    if mesh.crew then
        DataCacheUtil.CreateMeshDataAttachCombatUnitDatas(id, CREW_COUNT)
        for slot, army in pairs(mesh.crew) do DataCacheUtil.SetMeshDataAttachCombatUnitData(id, slot, army) end
    end

    DataCacheUtil.CreateMeshDataAnimations(id, CLIP_COUNT)
    for type, clip in pairs(mesh.clips) do DataCacheUtil.SetMeshDataAnimation(id, type, clip) end
    DataCacheUtil.PostInitMeshDataAnimations(id)
    if mesh.turrets then
        DataCacheUtil.CreateMeshDataTurretNames(id, TURRET_COUNT)
        for index, bone in pairs(mesh.turrets) do DataCacheUtil.SetMeshDataTurretName(id, index, bone) end
        DataCacheUtil.SetMeshDataTurretBonesByTurretNames(id)
    end

    passList(
        id, DataCacheUtil.CreateMeshDataAnimInfantryAtkTypeProbability, DataCacheUtil.SetMeshDataAnimInfantryAtkTypeProbability,
        mesh.stances)
    passList(id, DataCacheUtil.CreateMeshDataTankBodySizeData, DataCacheUtil.SetMeshDataTankBodySize, mesh.body)
    DataCacheUtil.InitMeshDataGroundSlideFxResIds(id, mesh.slide, mesh.slide, mesh.slide, mesh.slide)
    DataCacheUtil.InitMeshDataHardDamageFxResId(id, mesh.damaged)
    local smoke = mesh.smoke or NONE
    DataCacheUtil.SetMeshDataSmokeResIds(id, smoke.start, smoke.run, smoke.run, smoke.run, smoke.stop)
    DataCacheUtil.SetMeshDataFireSmokeResIds(id, mesh.shotDust, mesh.shotDust, mesh.shotDust)
    fillDeath(id, mesh.death)
end
