using System.Text;
using Trelm.Battle;
using Trelm.Content;
using Trelm.Engine.Tests;
using Trelm.Foundation;
using Trelm.Map;
using Trelm.Sample.Build;

namespace Trelm.Tests.Battle;

/// <summary>Figures as the sample's shaders draw them.</summary>
public sealed class FigureDrawingTests : DrawingTest
{
    const string Name = "Tank";

    /// <summary>A red hull, and a green barrel that reaches ahead. The second clip lays it on its side, away from its place.</summary>
    const string Model = """
        {
          "parts": {
            "Hull": {
              "parts": {
                "Deck": { "shape": "box", "color": "#FF0000" },
                "Turret": { "position": [0, 1, 0], "rotation": [-90, 0, 0], "parts": { "Tube": { "shape": "box", "size": [0.6, 3, 0.6], "position": [0, -1.5, 0], "color": "#00FF00" } } }
              }
            }
          },
          "clips": {
            "Stand": { "Hull": { "position": [[0, 0, 0, 0], [0.1, 0, 0, 0]], "rotation": [[0, 0, 0, 0], [0.1, 0, 0, 0]] } },
            "Fall": { "Hull": { "position": [[0, 2, 0, 0], [0.1, 2, 0, 0]], "rotation": [[0, 0, 0, 90], [0.1, 0, 0, 90]] } }
          }
        }
        """;

    static readonly string shaders = Path.Combine(SampleFonts.Sample, "assets/trelm/hotfixresources/instancedunits/original/shaders");

    readonly EntityAdmin admin = new();
    readonly InstancedThread thread = new();
    readonly InstancedSkinnedMesh mesh;
    readonly Camera camera = AddCamera(6f);

    public FigureDrawingTests()
    {
        LoaderConfig.CurrentLoadMode = LoaderMode.ResourcesLoader;
        EntityAdminUtil.Running = admin;
        admin.Init();
        Clock.Stepped = true;
        camera.IsMain = true;
        var data = BakedClipTests.Bake(Folder, Model);
        mesh = data.Object.Add<InstancedSkinnedMesh>();
        (mesh.name, mesh.m_animationDataSet, mesh.m_renderMesh) = (Name, data, data.m_referenceModel!.GetBelow<SkinnedMeshRenderer>(includeInactive: true)!.Mesh);
        (mesh.m_material = Load("figure")).SetKeyword(UnitShader.DoRotateBones, true);
        mesh.m_attachments = [new() { m_mesh = Square(), m_material = Plain(Color.Blue) }];
        mesh.Init();
    }

    [Fact]
    public void Each_figure_has_a_pose_of_its_own_and_carries_its_things_along()
    {
        InstancedThread.Character unseen = Add(new(500f, 0f, 0f), clip: 0), fallen = Add(new(-3f, 0f, 0f), clip: 1);
        fallen.AddAttachment(0, Matrix.Place(new(0f, 2f, 0f), Quaternion.Identity, Vector3.One), attachmentIndex: 0, mesh.GetBoneIndex("Hull"));
        Draw(unseen, fallen);
        Assert.Equal("R B", $"{Seen(new(-1f, 0f, 0f))} {Seen(new(-3f, 0f, 0f))}");
        fallen.SetTransform(0, new(0f, 3f, 0f), Quaternion.Identity, Vector3.One);
        Draw(fallen);
        Assert.Equal("? B", $"{Seen(new(-3f, 0f, 0f))} {Seen(new(0f, 3f, 0f))}");
        // the camera has gone there
        camera.Transform.Position += new Vector3(500f, 0f, 0f);
        Draw(unseen);
        Assert.Equal('R', Seen(new(500f, 0f, 0f)));
        QualityCtrlMgr.Instance.SetFeatureLevel(FeatureType.TankNormal, FeatureLevel.Low);
        Assert.True(mesh.m_material!.IsKeywordEnabled(UnitShader.LodLow));
    }

    [Fact]
    public void A_muzzle_is_where_its_barrel_is_seen()
    {
        const uint Army = 10;
        admin.dataCacheComp.armyDatas[Army] = new() { combatUnitMeshs = [1] };
        CombatUnitDummyPoint point = new() { boneIndex = mesh.GetBoneIndex("Turret"), additionalMatrix = Matrix.Place(new(0f, -2.8f, 0f), Quaternion.Identity, Vector3.One) };
        admin.dataCacheComp.meshDatas[1] = new()
        {
            refCount = 2, UnitTypeId = (int)ECombatUnitType.Tank, MeshNames = [Name], IdleAnimIndex = 0,
            DummyPointDatas = new() { [(int)ECombatUnitDummyPointSlot.FirePoint] = point },
        };
        var tank = new InstancedTank();
        tank.Init(null, 1, Army, 0, 1, 100, 100, isAttachedUnit: false);
        tank.SetBornRotation(Rotation.AngleAxis(90f, Vector3.UnitY));
        tank.InitSetTurretForward(Rotation.AngleAxis(180f, Vector3.UnitY));
        tank.DrawSelf();
        LookDown();
        Draw(tank.m_character!);
        var muzzle = tank.MainWeapon.GetCurFirePointPos();
        Assert.Equal(0f, Vector3.Distance(new(0f, 1f, -2.8f), muzzle), 0.1f);
        Assert.Equal('G', Seen(muzzle));
        // blown off, it is somewhere else
        tank.m_character!.SetMainWeaponLocalPosOffset(new(0f, 0f, 4f));
        Draw(tank.m_character);
        Assert.NotEqual('G', Seen(muzzle));
    }

    [Fact]
    public void A_figure_looks_burnt_pale_or_faint_as_it_is_told()
    {
        InstancedCharacter.UpdateEnemyColor(BiomeType.Grassland);
        var figure = Add(default, clip: 0);
        Draw(figure);
        var plain = At(Vector3.Zero);
        figure.SetGray(1f);
        Draw(figure);
        Assert.InRange(At(Vector3.Zero).R, 0.01f, plain.R / 2f);
        figure.SetGray(0f);
        figure.SetEnemyDesaturate(true);
        Draw(figure);
        Assert.InRange(At(Vector3.Zero).G, 0.01f, 1f);
        figure.SetMeshAlpha(0.5f);
        Draw(figure);
        // half of its pixels show what lies behind
        var picture = Shot(null);
        var shown = 0;
        for (var i = 0; i < 16; i++)
            if (picture.GetPixel(Width / 2 - 2 + i % 4, Height / 2 - 2 + i / 4).R > 0f) shown++;
        Assert.Equal(8, shown);

        // whoever takes over its meshes is as new; somebody else keeps the model
        Add(default, clip: 0);
        figure.SetGray(1f);
        figure.SetMainWeaponLocalPosOffset(new(0f, 4f, 0f));
        figure.OnRecycled();
        Draw(Add(default, clip: 0));
        Assert.Equal((plain, 'G'), (At(Vector3.Zero), Seen(Vector3.UnitY)));
    }

    [Fact]
    public void All_of_a_crowd_are_seen_with_what_they_carry()
    {
        const int Full = InstancedSkinnedMesh.MAX_INSTANCED_COUNT;
        var crowd = Enumerable.Range(0, Full + 1).Select(static i => Add(new(i < Full ? -3f : 3f, 0f, 0f), clip: 0)).ToArray();
        foreach (var figure in crowd) figure.AddAttachment(0, Matrix.Place(new(0f, 2f, 0f), Quaternion.Identity, Vector3.One), attachmentIndex: 0, mesh.GetBoneIndex("Hull"));
        Draw(crowd);
        Assert.Equal("RB RB", $"{Seen(new(-3f, 0f, 0f))}{Seen(new(-3f, 2f, 0f))} {Seen(new(3f, 0f, 0f))}{Seen(new(3f, 2f, 0f))}");
    }

    [Fact]
    public void Shadows_fall_away_from_the_light()
    {
        QualityCtrlMgr.Instance.SetFeatureLevel(FeatureType.Shadow, FeatureLevel.Low);
        new GameObject("light").Add<FastShadowMode>(mode =>
        {
            mode.mode = FastShadowManager.ShadowMode.ProjShadow;
            mode.Transform.Rotation = Rotation.Euler(45f, 90f, 0f);
        });
        new GameObject("shadows").Add<FastShadowManager>(shadows => (shadows.shadowMaterial, shadows.shadowInstancedSkinnedMaterial) = (Load("propshadow"), Load("figureshadow")));
        // more than one draw call takes, and one that is drawn alone
        var square = Square();
        for (var i = 0; i <= FastShadowManager.MAX_INSTANCED_COUNT; i++) AddRock(i == 0 ? 0f : -3f, isAlone: i == 0);
        camera.Background = Color.White;
        LookDown();
        var figure = Add(new(0f, 3f, 3f), clip: 0);
        Draw(figure);
        Assert.Equal((true, true, true), (IsDark(-3f), IsDark(0f), IsDark(3f)));
        figure.SetMeshAlpha(0.3f);
        Draw(figure);
        Assert.Equal((true, true, false), (IsDark(-3f), IsDark(0f), IsDark(3f)));
        QualityCtrlMgr.Instance.SetFeatureLevel(FeatureType.Shadow, FeatureLevel.Off);
        Draw(figure);
        Assert.False(IsDark(-3f));

        void AddRock(float z, bool isAlone)
        {
            var rock = new GameObject("rock").Add<MeshRenderer>(rock => (rock.Mesh, rock.SharedMaterial) = (square, Plain(Color.Red)));
            rock.Transform.SetPlace(new(0f, 3f, z), Rotation.Euler(90f, 0f, 0f));
            rock.Object.Add<FastShadowCaster>(caster => (caster.mesh, caster.render) = (isAlone ? null : rock.Mesh, rock));
        }

        // each shadow once
        bool IsDark(float z) => At(new(3f, 0f, z)).R / At(new(-3f, 0f, z)).R is > 0.5f and < 0.9f;
    }

    static Material Load(string name) =>
        new(Shader.Load(File.ReadAllBytes($"{shaders}/{name}.shader"), name, text => File.ReadAllText(Path.Combine(shaders, text)))!);

    static InstancedThread.Character Add(Vector3 place, int clip)
    {
        var figure = new InstancedThread.Character();
        figure.Init([Name], Color.White);
        figure.PlayAnimation(clip, true, 0f, 1f);
        figure.SetTransform(0, place, Quaternion.Identity, Vector3.One);
        return figure;
    }

    void LookDown() => camera.Transform.SetPlace(new(0f, 10f, 0f), Rotation.Euler(90f, 0f, 0f));

    /// <summary>A figure is seen one frame after it was posed.</summary>
    void Draw(params InstancedThread.Character[] figures)
    {
        for (var frame = 0; frame < 3; frame++)
        {
            foreach (var figure in figures) thread.UpdateCharacter(figure, draw: true);
            thread.MainThreadUpdate(0.01f);
            GameLoop.Step(0.01f);
        }
    }

    Color At(Vector3 place)
    {
        var point = camera.WorldToScreen(place);
        return Pixel((int)point.X, (int)point.Y);
    }

    /// <summary>Which colour it is, however bright.</summary>
    char Seen(Vector3 place) => At(place) switch
    {
        { R: > 0.05f, G: 0f, B: 0f } => 'R',
        { R: 0f, G: > 0.05f, B: 0f } => 'G',
        { R: 0f, G: 0f, B: > 0.05f } => 'B',
        _ => '?',
    };
}
