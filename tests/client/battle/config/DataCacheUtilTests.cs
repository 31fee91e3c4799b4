using Trelm.Battle;
using Trelm.Content;
using Trelm.Foundation;
using Trelm.Map;
using Trelm.Shell;

namespace Trelm.Tests;

/// <summary>How scripts provide the configuration of battles, and how the client requests and stores it.</summary>
public sealed class DataCacheUtilTests : ScriptedTest
{
    /// <summary>
    /// Scripts that provide some configuration on demand. They record each request in the list "asked", as its kind and its first argument.
    /// </summary>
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

    /// <summary>The requests that the scripts have received.</summary>
    string[] Requests => Run<string[]>("return asked");

    [Fact]
    public void Scripts_are_asked_for_missing_configuration_only_as_often_as_needed()
    {
        for (var i = 0; i < 2; i++)
        {
            // The scripts know army 7. The client stores the answer, so it asks only once.
            Assert.NotNull(DataCacheUtil.TryGetArmyData(7));
            // The scripts do not know army 0. The client stores nothing then, so it asks again each time.
            Assert.Null(DataCacheUtil.TryGetArmyData(0));
            // These ids stand for no weapon, no skill and no resource, so the client does not ask.
            Assert.Null(DataCacheUtil.TryGetWeaponData(0));
            Assert.Null(DataCacheUtil.TryGetOfficerSkillData(0));
            Assert.Null(DataCacheUtil.GetResourceProxy(""));
            // The scripts send the points at which shots hit buildings in advance, so the client does not ask for them, either.
            Assert.Null(DataCacheUtil.GetCacheBuildingHurtPoints(1));
            // For resources and sounds, the client also stores that the scripts do not know them. So it asks only once.
            Assert.Equal("", DataCacheUtil.GetResourceProxy("unknown")!.resPath);
            Assert.Null(DataCacheUtil.GetCombatUnitWeaponSoundPath(9));
            // The id of the player is stored, too. The script returns the largest possible id.
            Assert.Equal(uint.MaxValue, DataCacheUtil.GetSelfPlayerId());
        }
        // After a restart, the player may be a different one, so the scripts are asked for the id again.
        DataCacheUtil.IsIntroFinish = true;
        DataCacheUtil.OnRestartGame();
        Assert.False(DataCacheUtil.IsIntroFinish);
        DataCacheUtil.GetSelfPlayerId();
        // A request is listed with its first argument. The one for the player's id has none, so "nil" is listed.
        string[] firstRound = ["army 7", "army 0", "resource unknown", "sound 9", "player nil"];
        string[] secondRound = ["army 0"];
        string[] afterRestart = ["player nil"];
        Assert.Equal([.. firstRound, .. secondRound, .. afterRestart], Requests);
    }

    [Fact]
    public void Configuration_has_the_values_that_scripts_provide_on_demand()
    {
        // All expected values are those that the functions in Scripts set. Army 7 has a main weapon, but no second one.
        var army = DataCacheUtil.TryGetArmyData(7)!;
        Assert.Equal((70u, 0u), (army.GetWeaponId(EWeaponDataType.E_MainWeapon), army.GetWeaponId(EWeaponDataType.E_SecondaryWeapon)));
        Assert.Equal((3, 0.5f, 2f), (army.population, army.recover, army.garrisonRecover));
        Assert.Equal([101], army.combatUnitMeshs);

        // The script creates the building twice. The first values stay.
        var building = DataCacheUtil.TryGetBuildingData(1)!;
        Assert.Equal(("fire", "", "dust", 2), (building.normal_attack_eff, building.damage_eff, building.dead_eff, building.type));

        Assert.Equal("models/tank", AssetPathQuery.GetResourceProxy("tank")!.resPath);
        var tank = DataCacheUtil.GetResourceProxy("tank")!;
        Assert.Equal((2, 8, 1.5f, 4), (tank.poolType, tank.maxPoolSize, tank.resLifeTime, tank.category));
        Assert.Equal(["army 7", "building 1", "resource tank"], Requests);
    }

    [Fact]
    public void Each_value_of_a_script_call_gets_into_the_right_field()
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
        // Each expected value is an argument of the calls above. The ids of effects get the suffix "_hd" for a high quality level.
        var army = DataCacheUtil.GetArmyData(7);
        Assert.Equal(("well", "injury", "dead"), (army.sdTroopWell, army.sdTroopInjury, army.sdTroopDead));
        var weapon = DataCacheUtil.TryGetWeaponData(70)!;
        Assert.Equal((30, 4f, 0.25f), (weapon.clipCapacity, weapon.clipReloadTime, weapon.shootInterval));
        Assert.Equal(
            (6, true, 7, 8f, 9f),
            (weapon.FirePointNum, weapon.IsFry, weapon.EDamageNumType, weapon.FireFxDelayDuration, weapon.FireAnimDuration));
        Assert.Equal((0.5f, 6f, 3f), (weapon.HitGroundFxProbability, weapon.HitGroundMissLength, weapon.HitGroundMissWidth));
        Assert.Equal(
            (2, 1, "single", "group", 5),
            (weapon.BulletType, weapon.BulletDespawnType, weapon.AudioSingleFire, weapon.AudioGroupFire, weapon.NumLimitGroupAudio));
        Assert.Equal(("flash_hd", "man_hd", "vehicle_hd"), (weapon.MuzzleFlashFxResId, weapon.HumoidHurtResId, weapon.VehicleHurtResId));
        Assert.Equal(("bunker_hd", "building_hd"), (weapon.BunkerHurtResId, weapon.BuildingHurtResId));
        Assert.Equal("breach_hd", weapon.VehicleBreakFxResId);
        Assert.Equal((1, 2, 3), (weapon.RandomAngleProbability, weapon.BounceOffsetAngle, weapon.BouncedDisableAngle));
        Assert.Equal((4f, 5f), (weapon.BounceMinDistance, weapon.BounceMaxDistance));
        var figure = DataCacheUtil.TryGetOfficerSkillData(9)!.MeshData["gun"];
        Assert.Equal((1f, 3, 4f, 5f), (figure.FireDelayDuration, figure.SkillAnimIndex, figure.SkillHitDelay, figure.DamageDelay));
        // The last time of each line is the duration between the other two.
        Assert.Equal((1f, 3f, 3f - 1f), (figure.AppearStartTime, figure.AppearEndTime, figure.AppearTime));
        Assert.Equal((7f, 8f, 8f - 7f), (figure.DisAppearStartTime, figure.DisAppearEndTime, figure.DisAppearTime));
        Assert.Equal((true, 2), (figure.weaponData.IsFry, figure.weaponData.EDamageNumType));
        Assert.Equal((1f, 2f, 3f), (figure.weaponData.HitGroundMissLength, figure.weaponData.HitGroundMissWidth, figure.RadomDir));
        var point = Assert.Single(DataCacheUtil.GetCacheBuildingHurtPoints(3)!);
        Assert.Equal((5, 12), (point.id, point.slot));
        Assert.Equal((new Vector3(1f, 2f, 3f), new Vector4(4f, 5f, 6f, 1f)), (point.additionalMatrix.Translation, point.randomOffset));
    }

    [Fact]
    public void Configuration_of_a_mesh_requests_its_dummy_points()
    {
        // All expected values are those that the functions in Scripts set for the mesh and its point 5.
        var mesh = DataCacheUtil.InitMeshData(101, Color.White)!;
        Assert.Equal(["mesh 101", "point 5"], Requests);
        Assert.Equal((2, 13u, 1, 3), (mesh.UnitTypeId, mesh.AttachedTruckArmyId, mesh.AttachedDir, mesh.iReloadingType));
        Assert.Equal(("drive", "turn"), (mesh.strAudioMove, mesh.strAudoTurretRot));
        Assert.Equal((2f, 100f, 50f), (mesh.Acceleration, mesh.RotSpeed, mesh.FightRotSpeed));
        Assert.Equal((3f, 4f, 5f, 6f, 7f), (mesh.IdleSize, mesh.ReplusiveFactor, mesh.Mass, mesh.MeshScale, mesh.FxScale));
        Assert.Equal((1f, 2f), (mesh.DeathSecondSinkDur, mesh.DeathSecondSinkHeight));
        Assert.Equal((3f, 4f, 5f), (mesh.DeathFirstSinkTime, mesh.DeathFirstSinkDur, mesh.DeathFirstSinkHeight));
        Assert.Equal((6f, 7f, 8f), (mesh.DeathParabolaGravity, mesh.DeathSlideAcceleration, mesh.DeathParabolaDelayTime));
        Assert.True(mesh.IsHaveTurret);
        // Each turret turns a little slower than its hull, at a random 70 to 90 percent of its speed.
        Assert.InRange(mesh.TurretRotSpeed, 0.7f * mesh.RotSpeed, 0.9f * mesh.RotSpeed);
        // No model is loaded in this test, so its clips and bones have the index -1.
        Assert.Equal(-1, mesh.IdleAnimIndex);
        // The script puts point 5 into slot 3.
        var point = mesh.DummyPointDatas![3];
        Assert.Equal((5, 1, -1), (point.id, point.instanceIndex, point.boneIndex));
        // The matrix first rotates by 90 degrees about the Y axis, which turns (0, 0, 1) to (1, 0, 0). Then it moves by (1, 2, 3).
        Assert.True(Vector3.Distance(new(2f, 2f, 3f), point.additionalMatrix.Point(Vector3.UnitZ)) < 1e-5f);

        // A script that adds a point twice gets an error.
        var exception = Assert.Throws<LuaException>(() => Run("DataCacheUtil.SetMeshDataDummyPoint(101, 5)"));
        Assert.Contains("slot 3", exception.Message);
        Assert.Same(point, mesh.DummyPointDatas[3]);

        DataCacheUtil.DestroyMeshData(101);
        Assert.NotSame(mesh, DataCacheUtil.InitMeshData(101, Color.White));
    }

    [Theory]
    [InlineData(FeatureLevel.Low, "")]
    [InlineData(FeatureLevel.High, "_hd")]
    public void Effects_have_the_version_for_the_quality_level_at_their_creation(FeatureLevel level, string suffix)
    {
        var previousLevel = QualityCtrlMgr.Instance.GetFeatureLevel(FeatureType.Particles);
        QualityCtrlMgr.Instance.SetFeatureLevel(FeatureType.Particles, level);
        var mesh = DataCacheUtil.InitMeshData(101, Color.White)!;
        QualityCtrlMgr.Instance.SetFeatureLevel(FeatureType.Particles, previousLevel);
        // The script defines smoke for starting and for driving on three kinds of ground, but none for stopping. Wasteland has that of the
        // desert.
        Assert.Equal(("start" + suffix, ""), (mesh.StartSmokeResId, mesh.StopSmokeResId));
        var expectedSmoke = new Dictionary<BiomeType, string>
        {
            [BiomeType.Grassland] = "run" + suffix,
            [BiomeType.Snow] = "snow" + suffix,
            [BiomeType.Desert] = "sand" + suffix,
            [BiomeType.Wasteland] = "sand" + suffix,
        };
        Assert.Equal(expectedSmoke, mesh.DicRunSmokeResId);
    }

    [Fact]
    public void Camera_height_is_that_of_the_players_camera()
    {
        Assert.Equal(0f, DataCacheUtil.GetCamHeight());
        var camera = new GameObject("camera").Add<Camera>(static camera => camera.Transform.Position = new(1f, 40f, 2f));
        DataCacheUtil.SetCurCtrlCamDatas(zoomLv: 2, camera);
        Assert.Equal(40f, DataCacheUtil.GetCamHeight());
    }

    [Fact]
    public void Scripts_fill_lists_value_by_value_and_unknown_indices_are_ignored()
    {
        // The record has three lists of integers, with the indices 0 to 2, and one list each of floats and of vectors, with the index 0.
        // The loop adds 10 times the index to each list of integers, and also tries the indices -1, 3 and 4.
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
    public void Scripts_cannot_call_methods_that_are_not_exposed() =>
        Assert.True(Run<bool>(
            "return DataCacheUtil.GetArmyData == nil and DataCacheUtil.InitMeshData == nil and DataCacheUtil.TryGetArmyData ~= nil"));

    // The script allows lower-case letters from a to z and Chinese characters.
    [Theory]
    [InlineData("", true)]
    [InlineData("tank中", true)]
    [InlineData("Tank", false)]
    [InlineData("a b", false)]
    public void Names_may_contain_only_the_characters_that_scripts_allow(string name, bool isAllowed) =>
        Assert.Equal(isAllowed, LuaAssistantCommonUtil.CheckNameString(name));
}
