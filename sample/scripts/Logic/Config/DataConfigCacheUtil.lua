-- The client calls these functions when it needs a record for the first time. They create the record and fill it from the tables in
-- GameData.
local Buildings = require 'GameData.Buildings'
local Kinds = require 'GameData.Kinds'
local fillMesh = require 'Logic.Config.MeshRecord'
local row = require 'Logic.Config.Row'
local Weapon, Slot = Kinds.Weapon, Kinds.Slot

-- The characters that names may have: Latin letters, digits and Chinese.
local NAME_LETTERS = '0-9A-Za-z\\u4E00-\\u9FA5'
local ZERO = { 0, 0, 0 }
local NONE = {}

local DataConfigCacheUtil = {}

function DataConfigCacheUtil.TryCreateArmyData(id)
    local army = row('Armies', id)
    if not army then return end
    DataCacheUtil.CreateArmyDataInfo(id, army.population, army.recover, army.garrisonRecover)
    for _, mesh in ipairs(army.meshes) do DataCacheUtil.AddArmyDataCombatUnitMesh(id, mesh) end
    if army.weapon then DataCacheUtil.AddArmyDataWeapon(id, Weapon.main, army.weapon) end
    if army.secondWeapon then DataCacheUtil.AddArmyDataWeapon(id, Weapon.second, army.secondWeapon) end
end

function DataConfigCacheUtil.TryCreateWeaponData(id)
    local weapon = row('Weapons', id)
    if not weapon then return end
    local hurt, dirt, bounce = weapon.hurt, weapon.dirt, weapon.bounce
    DataCacheUtil.CreateWeaponClip(id, weapon.clip, weapon.reload, weapon.interval)
    -- After the muzzle flash come the effects of hits on soldiers, vehicles, bunkers and buildings, and of heavy hits on vehicles.
    DataCacheUtil.CreateWeaponFx(id, nil, weapon.flash, hurt.man, hurt.vehicle, hurt.building, hurt.building, hurt.vehicle)
    DataCacheUtil.CreateWeaponAttr(id, weapon.muzzles, weapon.throws and 1 or 0, weapon.number or Kinds.Number.normal)
    DataCacheUtil.CreateWeaponBullet(id, weapon.bullet, weapon.trail, 1)
    DataCacheUtil.CreateWeaponBulletParams(id)
    for _, value in ipairs(weapon.params or NONE) do DataCacheUtil.AddWeaponBulletParams(id, value) end
    DataCacheUtil.CreateWeaponCrater(id, weapon.crater)
    -- The effect is the same on all four kinds of ground.
    DataCacheUtil.CreateWeaponHitGroundFx(id, dirt, dirt, dirt, dirt)
    DataCacheUtil.CreateWeaponHitGround(id, 1, weapon.missLength, weapon.missWidth)
    DataCacheUtil.CreateWeaponFireAnim(id, weapon.fireDelay, weapon.fireTime)
    DataCacheUtil.CreateWeaponAudio(id, weapon.sound, weapon.groupSound, weapon.loudest or 0)
    if not bounce then return end
    -- The number 0 lets shots bounce off roughly like light off a mirror, and not in any direction.
    DataCacheUtil.CreateBounceData(
        id, bounce.effect, bounce.bullet, bounce.probability, 0, bounce.offset, bounce.steepest, bounce.nearest, bounce.farthest)
    DataCacheUtil.CreateBounceHitGroundFx(id, bounce.dirt, bounce.dirt, bounce.dirt, bounce.dirt)
end

function DataConfigCacheUtil.TryCreateBuildingData(id)
    local building = row('Buildings', id)
    if not building then return end
    DataCacheUtil.CreateBuildingData(id, building.attacked, building.damaged, building.dead, building.type)
end

function DataConfigCacheUtil.TryCreateOfficerSkillData(id)
    local skill = row('Skills', id)
    for i, figure in ipairs(skill and skill.figures or NONE) do
        local name = id .. '_' .. i
        local hurt, dirt = figure.hurt, figure.dirt
        local at = figure.at or ZERO
        local miss = figure.miss or ZERO
        local appears, leaves = figure.appears, figure.leaves
        DataCacheUtil.CreateOfficerSkillData(
            id, name, figure.mesh, figure.fireDelay, figure.place, figure.clip or 0, figure.hitDelay, false, figure.damageDelay)
        DataCacheUtil.CreateOfficerSkillMeshAppearTime(id, name, appears[1], appears[2], leaves[1], leaves[2])
        DataCacheUtil.CreateOfficerSkillWeaponFx(id, name, figure.flash, hurt, hurt, hurt, hurt, figure.throws and 1 or 0, figure.number)
        DataCacheUtil.CreateOfficerSkillWeaponHitGroundFx(id, name, dirt, dirt, dirt, dirt, nil, nil, nil, nil)
        DataCacheUtil.CreateOfficerSkillBulletData(id, name, figure.bullet or 0, figure.trail, 1)
        DataCacheUtil.CreateOfficerSkillMeshExtraPos(id, name, at[1], at[2], at[3])
        DataCacheUtil.CreateOfficerSkillBulletParams(id, name)
        for _, value in ipairs(figure.params or NONE) do DataCacheUtil.AddOfficerSkillBulletParams(id, name, value) end
        DataCacheUtil.CreateOfficerSkillDamagePercent(id, name, figure.damage)
        DataCacheUtil.CreateOfficerSkillHitGroundOffset(id, name, miss[1], miss[2], miss[3])
    end
end

DataConfigCacheUtil.TryCreateCacheMeshData = fillMesh

function DataConfigCacheUtil.TryCreateCacheDummyPointData(id, mesh)
    local point = row('Points', id)
    if not point then return end
    local at, turn, jitter = point.at, point.turn or ZERO, point.jitter
    DataCacheUtil.CreateDummyPointData(id)
    DataCacheUtil.SetDummyPointSlot(id, point.slot)
    DataCacheUtil.SetBoneIndexAndInstanceIndex(id, mesh, point.bone, point.mesh)
    DataCacheUtil.SetDummyPointAdditionalMatrix(id, at[1], at[2], at[3], turn[1], turn[2], turn[3])
    -- The client uses the random offset only if the last number is 1.
    if jitter then DataCacheUtil.SetDummyPointRandomOffset(id, jitter[1], jitter[2], jitter[3], 1) end
end

function DataConfigCacheUtil.TryCreateCacheAttachmentData(id, mesh)
    local attachment = row('Attachments', id)
    if not attachment then return end
    local at = attachment.at
    DataCacheUtil.CreateAttachmentData(id)
    DataCacheUtil.SetAttachmentIndex(id, attachment.index)
    DataCacheUtil.SetAttachmentBoneIndexAndInstanceIndex(id, mesh, attachment.mesh, attachment.bone)
    DataCacheUtil.SetAttachmentAdditionalMatrix(id, at[1], at[2], at[3], 0, 0, 0)
end

function DataConfigCacheUtil.SetGameResourceProxyData(id)
    local resource = row('Resources', id)
    if not resource then return end
    DataCacheUtil.SetResourceProxyData(id, resource.path, resource.pool, resource.most, resource.life, resource.category)
end

function DataConfigCacheUtil.TryGetNameUnicodeRegionData() DataCacheUtil.CreateNameUnicodeRegex(NAME_LETTERS) end

-- Tells the client where buildings are hit, and from where they fire. The client does not ask for this, so the scripts call it once at
-- their start.
function DataConfigCacheUtil.BringHurtPoints()
    DataCacheUtil.ClearCacheBuildingHurtPoints()
    for id, building in pairs(Buildings) do
        local pointCount = #building.hurtPoints + #building.missPoints + #building.muzzles
        DataCacheUtil.CreateCacheBuildingHurtPoints(id, pointCount)
        local pointsBySlot = {
            [Slot.hurt] = building.hurtPoints,
            [Slot.missed] = building.missPoints,
            [Slot.muzzle] = building.muzzles,
        }
        -- The points have no rotation and no random offset, which are the seven zeros.
        for slot, points in pairs(pointsBySlot) do
            for i, at in ipairs(points) do
                DataCacheUtil.AddBuildingHurtPoint(id, i, slot, at[1], at[2], at[3], 0, 0, 0, 0, 0, 0, 0)
            end
        end
    end
end

return DataConfigCacheUtil
