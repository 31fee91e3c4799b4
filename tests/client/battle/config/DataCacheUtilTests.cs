using Trelm.Battle;
using Trelm.Content;
using Trelm.Foundation;
using Trelm.Map;
using Trelm.Shell;

namespace Trelm.Tests;

public sealed class DataCacheUtilTests : ScriptedTest
{
    /// <summary>Scripts that note what they are asked, and know a little of each kind.</summary>
    const string Scripts = """
        asked = {}
        local function ask(kind, fill)
            return function(...)
                asked[#asked + 1] = kind .. ' ' .. tostring((...))
                if fill then return fill(...) end
            end
        end
        luaEntityAdminInst = {
            DataConfigCacheUtil = {
                TryCreateArmyData = ask('army', function(id)
                    if id ~= 7 then return end
                    DataCacheUtil.AddArmyDataWeapon(id, 1, 70)
                    DataCacheUtil.CreateArmyDataInfo(id, 3, 0.5, 2)
                    DataCacheUtil.AddArmyDataCombatUnitMesh(id, 101)
                end),
                TryCreateWeaponData = ask 'weapon',
                TryCreateBuildingData = ask('building', function(id)
                    DataCacheUtil.CreateBuildingData(id, 'fire', nil, 'dust', 2)
                    DataCacheUtil.CreateBuildingData(id, 'other', nil, nil, 0)
                end),
                TryCreateOfficerSkillData = ask 'skill',
                TryCreateCacheMeshData = ask('mesh', function(id, color)
                    DataCacheUtil.CreateMeshTypes(id, 2)
                    DataCacheUtil.SetMeshTypeData(id, 1, 1)
                    DataCacheUtil.CreateMeshNames(id, 2)
                    DataCacheUtil.SetMeshName(id, 0, 'tank_body')
                    DataCacheUtil.SetMeshName(id, 1, 'tank_turret')
                    DataCacheUtil.SetUnitTypeId(id, 2, 13, 1, 3)
                    DataCacheUtil.SetUnitAudio(id, 'drive', 'turn')
                    DataCacheUtil.SetSpeed(id, 2, 100, 50)
                    DataCacheUtil.SetSize(id, 3, 4, 5)
                    DataCacheUtil.SetMeshScale(id, 6, 7)
                    DataCacheUtil.SetMeshDataDeathSinkDatas(id, 1, 2, 3, 4, 5)
                    DataCacheUtil.SetMeshDataDeathParabolaOtherData(id, 6, 7, 8)
                    DataCacheUtil.PostInitMeshDataBasicDatas(id, color)
                    DataCacheUtil.CreateMeshDataDummyPoints(id)
                    DataCacheUtil.SetMeshDataDummyPoint(id, 5)
                    DataCacheUtil.SetMeshDataSmokeResIds(id, 'start', 'run', 'snow', 'sand', nil)
                    DataCacheUtil.CreateMeshDataAnimations(id, 1)
                    DataCacheUtil.SetMeshDataAnimation(id, 101, nil)
                    DataCacheUtil.PostInitMeshDataAnimations(id)
                end),
                TryCreateCacheDummyPointData = ask('point', function(id, mesh)
                    DataCacheUtil.CreateDummyPointData(id)
                    DataCacheUtil.SetDummyPointSlot(id, 3)
                    DataCacheUtil.SetBoneIndexAndInstanceIndex(id, mesh, 'muzzle', 'turret')
                    DataCacheUtil.SetDummyPointAdditionalMatrix(id, 1, 2, 3, 0, 90, 0)
                end),
                SetGameResourceProxyData = ask('resource', function(id)
                    if id == 'tank' then DataCacheUtil.SetResourceProxyData(id, 'models/tank', 2, 8, 1.5, 4) end
                end),
                TryGetNameUnicodeRegionData = function() DataCacheUtil.CreateNameUnicodeRegex('a-z\\u4e00-\\u9fa5') end,
            },
            DataConfigUtil = { GetCombatUnitWeaponSoundPath = ask 'sound' },
            SelfPlayerDataUtil = { GetSelfPlayerId = ask('player', function() return 4294967295 end) },
        }
        """;

    public DataCacheUtilTests() => Run(Scripts);

    string[] Asked => Run<string[]>("return asked");

    [Fact]
    public void What_is_missing_is_asked_for_by_the_rule_of_its_kind()
    {
        for (var i = 0; i < 2; i++)
        {
            Assert.NotNull(DataCacheUtil.TryGetArmyData(7));
            // asked again each time
            Assert.Null(DataCacheUtil.TryGetArmyData(0));
            // never asked
            Assert.Null(DataCacheUtil.TryGetWeaponData(0));
            Assert.Null(DataCacheUtil.TryGetOfficerSkillData(0));
            Assert.Null(DataCacheUtil.GetResourceProxy(""));
            Assert.Null(DataCacheUtil.GetCacheBuildingHurtPoints(1));
            // no answer is an answer
            Assert.Equal("", DataCacheUtil.GetResourceProxy("unknown")!.resPath);
            Assert.Null(DataCacheUtil.GetCombatUnitWeaponSoundPath(9));
            Assert.Equal(uint.MaxValue, DataCacheUtil.GetSelfPlayerId());
        }
        // the player may be another one after a restart
        DataCacheUtil.IsIntroFinish = true;
        DataCacheUtil.OnRestartGame();
        Assert.False(DataCacheUtil.IsIntroFinish);
        DataCacheUtil.GetSelfPlayerId();
        Assert.Equal(["army 7", "army 0", "resource unknown", "sound 9", "player nil", "army 0", "player nil"], Asked);
    }

    [Fact]
    public void A_record_keeps_what_the_scripts_say_in_any_order()
    {
        var army = DataCacheUtil.TryGetArmyData(7)!;
        Assert.Equal((70u, 0u), (army.GetWeaponId(EWeaponDataType.E_MainWeapon), army.GetWeaponId(EWeaponDataType.E_SecondaryWeapon)));
        Assert.Equal((3, 0.5f, 2f), (army.population, army.recover, army.garrisonRecover));
        Assert.Equal([101], army.combatUnitMeshs);

        var building = DataCacheUtil.TryGetBuildingData(1)!;
        Assert.Equal(("fire", "", "dust", 2), (building.normal_attack_eff, building.damage_eff, building.dead_eff, building.type));

        Assert.Equal("models/tank", AssetPathQuery.GetResourceProxy("tank")!.resPath);
        Assert.Equal((2, 8, 1.5f, 4), DataCacheUtil.GetResourceProxy("tank") is { } tank ? (tank.poolType, tank.maxPoolSize, tank.resLifeTime, tank.category) : default);
        Assert.Equal(["army 7", "building 1", "resource tank"], Asked);
    }

    [Fact]
    public void Records_take_each_value_for_what_it_is()
    {
        Run("""
            local cache = DataCacheUtil
            cache.CreateArmyDataSound(7, 'well', 'injury', 'dead')
            cache.CreateWeaponClip(70, 30, 4, 0.25)
            cache.CreateWeaponAttr(70, 6, 1, 7)
            cache.CreateWeaponFireAnim(70, 8, 9)
            cache.CreateWeaponHitGround(70, 0.5, 6, 3)
            cache.CreateWeaponBullet(70, 2, 'trail', 1)
            cache.CreateWeaponAudio(70, 'single', 'group', 5)
            cache.CreateWeaponFx(70, 'mesh', 'flash', 'man', 'vehicle', 'bunker', 'building', 'breach')
            cache.CreateBounceData(70, 'sparks', 'splinter', 0.5, 1, 2, 3, 4, 5)
            cache.CreateOfficerSkillData(9, 'gun', 101, 1, 2, 3, 4, false, 5)
            cache.CreateOfficerSkillMeshAppearTime(9, 'gun', 1, 3, 7, 8)
            cache.CreateOfficerSkillWeaponFx(9, 'gun', 'flash', nil, nil, nil, nil, 1, 2)
            cache.CreateOfficerSkillHitGroundOffset(9, 'gun', 1, 2, 3)
            cache.CreateCacheBuildingHurtPoints(3, 1)
            cache.AddBuildingHurtPoint(3, 5, 12, 1, 2, 3, 0, 0, 0, 4, 5, 6, 1)
            """);
        var army = DataCacheUtil.GetArmyData(7);
        Assert.Equal(("well", "injury", "dead"), (army.sdTroopWell, army.sdTroopInjury, army.sdTroopDead));
        var weapon = DataCacheUtil.TryGetWeaponData(70)!;
        Assert.Equal((30, 4f, 0.25f), (weapon.clipCapacity, weapon.clipReloadTime, weapon.shootInterval));
        Assert.Equal((6, true, 7, 8f, 9f), (weapon.FirePointNum, weapon.IsFry, weapon.EDamageNumType, weapon.FireFxDelayDuration, weapon.FireAnimDuration));
        Assert.Equal((0.5f, 6f, 3f), (weapon.HitGroundFxProbability, weapon.HitGroundMissLength, weapon.HitGroundMissWidth));
        Assert.Equal((2, 1, "single", "group", 5), (weapon.BulletType, weapon.BulletDespawnType, weapon.AudioSingleFire, weapon.AudioGroupFire, weapon.NumLimitGroupAudio));
        Assert.Equal("flash_hd man_hd vehicle_hd bunker_hd building_hd breach_hd", string.Join(' ',
            weapon.MuzzleFlashFxResId, weapon.HumoidHurtResId, weapon.VehicleHurtResId, weapon.BunkerHurtResId, weapon.BuildingHurtResId, weapon.VehicleBreakFxResId));
        Assert.Equal((1, 2, 3, 4f, 5f), (weapon.RandomAngleProbability, weapon.BounceOffsetAngle, weapon.BouncedDisableAngle, weapon.BounceMinDistance, weapon.BounceMaxDistance));
        var figure = DataCacheUtil.TryGetOfficerSkillData(9)!.MeshData["gun"];
        Assert.Equal((1f, 3, 4f, 5f), (figure.FireDelayDuration, figure.SkillAnimIndex, figure.SkillHitDelay, figure.DamageDelay));
        Assert.Equal((1f, 3f, 2f, 7f, 8f, 1f), (figure.AppearStartTime, figure.AppearEndTime, figure.AppearTime, figure.DisAppearStartTime, figure.DisAppearEndTime, figure.DisAppearTime));
        Assert.Equal((true, 2, 1f, 2f, 3f), (figure.weaponData.IsFry, figure.weaponData.EDamageNumType, figure.weaponData.HitGroundMissLength, figure.weaponData.HitGroundMissWidth, figure.RadomDir));
        var point = Assert.Single(DataCacheUtil.GetCacheBuildingHurtPoints(3)!);
        Assert.Equal((5, 12, new Vector3(1f, 2f, 3f), new Vector4(4f, 5f, 6f, 1f)), (point.id, point.slot, point.additionalMatrix.Translation, point.randomOffset));
    }

    [Fact]
    public void A_mesh_pulls_its_points_while_it_is_filled()
    {
        var mesh = DataCacheUtil.InitMeshData(101, Color.White)!;
        Assert.Equal(["mesh 101", "point 5"], Asked);
        Assert.Equal((2, 13u, 1, 3, "drive", "turn"), (mesh.UnitTypeId, mesh.AttachedTruckArmyId, mesh.AttachedDir, mesh.iReloadingType, mesh.strAudioMove, mesh.strAudoTurretRot));
        Assert.Equal((2f, 100f, 50f), (mesh.Acceleration, mesh.RotSpeed, mesh.FightRotSpeed));
        Assert.Equal((3f, 4f, 5f, 6f, 7f), (mesh.IdleSize, mesh.ReplusiveFactor, mesh.Mass, mesh.MeshScale, mesh.FxScale));
        Assert.Equal((1f, 2f, 3f, 4f, 5f), (mesh.DeathSecondSinkDur, mesh.DeathSecondSinkHeight, mesh.DeathFirstSinkTime, mesh.DeathFirstSinkDur, mesh.DeathFirstSinkHeight));
        Assert.Equal((6f, 7f, 8f), (mesh.DeathParabolaGravity, mesh.DeathSlideAcceleration, mesh.DeathParabolaDelayTime));
        Assert.True(mesh.IsHaveTurret);
        Assert.InRange(mesh.TurretRotSpeed, 70f, 90f);
        Assert.Equal(-1, mesh.IdleAnimIndex);
        var point = mesh.DummyPointDatas![3];
        Assert.Equal((5, 1, -1), (point.id, point.instanceIndex, point.boneIndex));
        // the turn comes first, then the way
        Assert.True(Vector3.Distance(new(2f, 2f, 3f), point.additionalMatrix.Point(Vector3.UnitZ)) < 1e-5f);

        // an id that the scripts added twice is their mistake
        var problem = Assert.Throws<LuaException>(() => Run("DataCacheUtil.SetMeshDataDummyPoint(101, 5)"));
        Assert.Contains("slot 3", problem.Message);
        Assert.Same(point, mesh.DummyPointDatas[3]);

        DataCacheUtil.DestroyMeshData(101);
        Assert.NotSame(mesh, DataCacheUtil.InitMeshData(101, Color.White));
    }

    [Theory]
    [InlineData(FeatureLevel.Low, "")]
    [InlineData(FeatureLevel.High, "_hd")]
    public void Effects_take_the_form_of_the_quality_once(FeatureLevel level, string suffix)
    {
        var before = QualityCtrlMgr.Instance.GetFeatureLevel(FeatureType.Particles);
        QualityCtrlMgr.Instance.SetFeatureLevel(FeatureType.Particles, level);
        var mesh = DataCacheUtil.InitMeshData(101, Color.White)!;
        QualityCtrlMgr.Instance.SetFeatureLevel(FeatureType.Particles, before);
        Assert.Equal(("start" + suffix, ""), (mesh.StartSmokeResId, mesh.StopSmokeResId));
        Assert.Equal(
            new Dictionary<BiomeType, string>
            {
                [BiomeType.Grassland] = "run" + suffix, [BiomeType.Snow] = "snow" + suffix, [BiomeType.Desert] = "sand" + suffix, [BiomeType.Wasteland] = "sand" + suffix,
            },
            mesh.DicRunSmokeResId);
    }

    [Fact]
    public void The_height_is_that_of_the_players_camera()
    {
        Assert.Equal(0f, DataCacheUtil.GetCamHeight());
        DataCacheUtil.SetCurCtrlCamDatas(2, new GameObject("camera").Add<Camera>(static camera => camera.Transform.Position = new(1f, 40f, 2f)));
        Assert.Equal(40f, DataCacheUtil.GetCamHeight());
    }

    [Fact]
    public void Lists_are_handed_over_piece_by_piece()
    {
        Run("""
            DataCacheUtil.AddListIntVal(2, 7)
            DataCacheUtil.ClearListInt(2)
            for i = -1, 4 do DataCacheUtil.AddListIntVal(i, i * 10) end
            DataCacheUtil.AddListVec2IntVal(0, 3, 4)
            """);
        Assert.Equal([20], DataCacheUtil.GetListInt(2)!);
        Assert.Null(DataCacheUtil.GetListInt(3));
        Assert.Null(DataCacheUtil.GetListFloat(1));
        Assert.Equal(4, Run<int>("return DataCacheUtil.GetListVec2Int(0)[1].y"));
    }

    [Fact]
    public void What_battle_alone_may_call_is_out_of_the_scripts_reach() =>
        Assert.True(Run<bool>("return DataCacheUtil.GetArmyData == nil and DataCacheUtil.InitMeshData == nil and DataCacheUtil.TryGetArmyData ~= nil"));

    [Theory]
    [InlineData("", true)]
    [InlineData("tank中", true)]
    [InlineData("Tank", false)]
    [InlineData("a b", false)]
    public void Names_have_only_letters_that_the_scripts_allow(string name, bool allowed) =>
        Assert.Equal(allowed, LuaAssistantCommonUtil.CheckNameString(name));
}
