using System.Text;
using Trelm.Battle;
using Trelm.Content;
using Trelm.Engine.Tests;
using Trelm.Foundation;
using Trelm.Map;
using Trelm.Sample.Build;

namespace Trelm.Tests.Battle;

/// <summary>Draws figures with the shaders of the sample, and checks the colours of the picture.</summary>
public sealed class FigureDrawingTests : DrawingTest
{
    const string Name = "Tank";

    /// <summary>The clips of the tank. The second one shows it on its side, 2 units to the right.</summary>
    const int StandingClip = 0, FallenClip = 1;

    /// <summary>A tank with a red hull and a green gun that points forward.</summary>
    const string Model = """
        {
          "parts": {
            "Hull": {
              "parts": {
                "Deck": { "shape": "box", "color": "#FF0000" },
                "Turret": {
                  "position": [0, 1, 0],
                  "rotation": [-90, 0, 0],
                  "parts": { "Tube": { "shape": "box", "size": [0.6, 3, 0.6], "position": [0, -1.5, 0], "color": "#00FF00" } }
                }
              }
            }
          },
          "clips": {
            "Stand": { "Hull": { "position": [[0, 0, 0, 0], [0.1, 0, 0, 0]], "rotation": [[0, 0, 0, 0], [0.1, 0, 0, 0]] } },
            "Fall": { "Hull": { "position": [[0, 2, 0, 0], [0.1, 2, 0, 0]], "rotation": [[0, 0, 0, 90], [0.1, 0, 0, 90]] } }
          }
        }
        """;

    static readonly string shaderFolder = Path.Combine(SampleFonts.Sample, "assets/trelm/hotfixresources/instancedunits/original/shaders");

    readonly EntityAdmin admin = new();
    readonly InstancedThread thread = new();
    readonly InstancedSkinnedMesh mesh;
    readonly Camera camera = AddCamera(6f);

    /// <summary>Starts the game's services, and loads the tank with the shader of the sample.</summary>
    public FigureDrawingTests()
    {
        LoaderConfig.CurrentLoadMode = LoaderMode.ResourcesLoader;
        EntityAdminUtil.Running = admin;
        admin.Init();
        Clock.Stepped = true;
        camera.IsMain = true;
        var data = BakedClipTests.Bake(Folder, Model);
        mesh = data.Object.Add<InstancedSkinnedMesh>();
        mesh.name = Name;
        mesh.m_animationDataSet = data;
        mesh.m_renderMesh = data.m_referenceModel!.GetBelow<SkinnedMeshRenderer>(includeInactive: true)!.Mesh;
        mesh.m_material = LoadMaterial("figure");
        // This keyword is for models with a turret that turns.
        mesh.m_material.SetKeyword(UnitShader.DoRotateBones, true);
        // Figures can carry a blue square, see AttachBlueSquare.
        mesh.m_attachments = [new() { m_mesh = Square(), m_material = Plain(Color.Blue) }];
        mesh.Init();
    }

    [Fact]
    public void Each_figure_has_its_own_pose_and_its_attachments_follow_it()
    {
        var distantFigure = AddFigure(new(500f, 0f, 0f), StandingClip);
        var fallenFigure = AddFigure(new(-3f, 0f, 0f), FallenClip);
        AttachBlueSquare(fallenFigure);
        Draw(distantFigure, fallenFigure);
        // The clip moves the red hull (R) 2 units to the right, to x = -1, and lays it on its side, so that its top points to the left. The
        // blue square (B) is attached 2 units above the hull, and so appears 2 units to the left of it, at x = -3.
        Assert.Equal("R B", $"{ColorNameAt(new(-1f, 0f, 0f))} {ColorNameAt(new(-3f, 0f, 0f))}");

        // The figure moves by 3 units to the right and 3 upwards. The square moves with it, and nothing (?) is left at its old place.
        fallenFigure.SetTransform(meshIndex: 0, new(0f, 3f, 0f), Quaternion.Identity, Vector3.One);
        Draw(fallenFigure);
        Assert.Equal("? B", $"{ColorNameAt(new(-3f, 0f, 0f))} {ColorNameAt(new(0f, 3f, 0f))}");

        // The distant figure is drawn when the camera moves there.
        camera.Transform.Position += new Vector3(500f, 0f, 0f);
        Draw(distantFigure);
        Assert.Equal('R', ColorNameAt(new(500f, 0f, 0f)));

        // A low quality level selects a simpler version of the shader.
        QualityCtrlMgr.Instance.SetFeatureLevel(FeatureType.TankNormal, FeatureLevel.Low);
        Assert.True(mesh.m_material!.IsKeywordEnabled(UnitShader.LodLow));
    }

    [Fact]
    public void Muzzle_is_at_the_end_of_the_visible_gun()
    {
        // The visible gun is green and 3 units long. Configure the muzzle a little before its end, so that the pixel at the muzzle is still
        // green. In the space of the turret's bone, the gun points along the negative Y axis.
        const uint Army = 10;
        const int Mesh = 1;
        const float MuzzleDistance = 2.8f;
        admin.dataCacheComp.armyDatas[Army] = new() { combatUnitMeshs = [Mesh] };
        var muzzlePlace = Matrix.Place(new(0f, -MuzzleDistance, 0f), Quaternion.Identity, Vector3.One);
        CombatUnitDummyPoint muzzlePoint = new() { boneIndex = mesh.GetBoneIndex("Turret"), additionalMatrix = muzzlePlace };
        admin.dataCacheComp.meshDatas[Mesh] = new()
        {
            // With a refCount of 1, this record would be removed together with the first figure that uses it.
            refCount = 2,
            UnitTypeId = (int)ECombatUnitType.Tank, MeshNames = [Name], IdleAnimIndex = 0,
            DummyPointDatas = new() { [(int)ECombatUnitDummyPointSlot.FirePoint] = muzzlePoint },
        };

        // The hull looks along the X axis, and the turret along the negative Z axis.
        var tank = new InstancedTank();
        tank.Init(
            troop: null, unitId: 1, Army, guildId: 0, soldierLevel: 1, serverHp: 100, maxHp: 100, isAttachedUnit: false);
        tank.SetBornRotation(Rotation.AngleAxis(90f, Vector3.UnitY));
        tank.InitSetTurretForward(Rotation.AngleAxis(180f, Vector3.UnitY));
        tank.DrawSelf();
        LookDown();
        Draw(tank.m_character!);

        // The turret is 1 unit above the ground. There is green at the muzzle, so the gun is drawn there.
        const char Green = 'G';
        var muzzle = tank.MainWeapon.GetCurFirePointPos();
        Assert.Equal(0f, Vector3.Distance(new(0f, 1f, -MuzzleDistance), muzzle), 0.1f);
        Assert.Equal(Green, ColorNameAt(muzzle));

        // An explosion throws the turret away, and the gun with it.
        tank.m_character!.SetMainWeaponLocalPosOffset(new(0f, 0f, 4f));
        Draw(tank.m_character);
        Assert.NotEqual(Green, ColorNameAt(muzzle));
    }

    [Fact]
    public void Figure_can_be_grey_tinted_or_transparent()
    {
        InstancedCharacter.UpdateEnemyColor(BiomeType.Grassland);
        var figure = AddFigure(default, StandingClip);
        Draw(figure);
        // In the middle of the picture is the red hull. In grey, it contains less red.
        var normalColor = ColorAt(Vector3.Zero);
        figure.SetGray(1f);
        Draw(figure);
        Assert.InRange(ColorAt(Vector3.Zero).R, 0.01f, normalColor.R / 2f);

        // The tint of enemies adds some green to the red hull.
        figure.SetGray(0f);
        figure.SetEnemyDesaturate(true);
        Draw(figure);
        Assert.InRange(ColorAt(Vector3.Zero).G, 0.01f, 1f);

        // A figure that is half transparent is drawn with every second pixel. This counts them in a square of 4 by 4 pixels.
        figure.SetMeshAlpha(0.5f);
        Draw(figure);
        var picture = Shot(null);
        var visiblePixelCount = 0;
        for (var x = Width / 2 - 2; x < Width / 2 + 2; x++)
            for (var y = Height / 2 - 2; y < Height / 2 + 2; y++)
                if (picture.GetPixel(x, y).R > 0f) visiblePixelCount++;
        Assert.Equal(4 * 4 / 2, visiblePixelCount);

        // Release the figure while it is grey and its turret is displaced. The next figure reuses its meshes, but has the normal colour,
        // and its green gun (G) is at the normal place. The model would be unloaded with its last figure, so first add another one.
        AddFigure(default, StandingClip);
        figure.SetGray(1f);
        figure.SetMainWeaponLocalPosOffset(new(0f, 4f, 0f));
        figure.OnRecycled();
        Draw(AddFigure(default, StandingClip));
        Assert.Equal((normalColor, 'G'), (ColorAt(Vector3.Zero), ColorNameAt(Vector3.UnitY)));
    }

    [Fact]
    public void More_figures_than_fit_into_one_draw_call_are_drawn_with_their_attachments()
    {
        const int CountPerDrawCall = InstancedSkinnedMesh.MAX_INSTANCED_COUNT;
        // The last figure stands on the right, and all others on the left.
        var figures = Enumerable.Range(0, CountPerDrawCall + 1)
            .Select(static i => AddFigure(new(i < CountPerDrawCall ? -3f : 3f, 0f, 0f), StandingClip)).ToArray();
        foreach (var figure in figures) AttachBlueSquare(figure);
        Draw(figures);
        // Each place shows a red hull, and 2 units above it the blue square.
        Assert.Equal("RB", $"{ColorNameAt(new(-3f, 0f, 0f))}{ColorNameAt(new(-3f, 2f, 0f))}");
        Assert.Equal("RB", $"{ColorNameAt(new(3f, 0f, 0f))}{ColorNameAt(new(3f, 2f, 0f))}");
    }

    [Fact]
    public void Shadows_of_figures_and_props_lie_opposite_to_the_light()
    {
        QualityCtrlMgr.Instance.SetFeatureLevel(FeatureType.Shadow, FeatureLevel.Low);
        // The light shines down to the right at an angle of 45 degrees. So an object at a height of 3 has its shadow 3 units to its right.
        new GameObject("light").Add<FastShadowMode>(mode =>
        {
            mode.mode = FastShadowManager.ShadowMode.ProjShadow;
            mode.Transform.Rotation = Rotation.Euler(45f, 90f, 0f);
        });
        new GameObject("shadows").Add<FastShadowManager>(shadows =>
        {
            shadows.shadowMaterial = LoadMaterial("propshadow");
            shadows.shadowInstancedSkinnedMaterial = LoadMaterial("figureshadow");
        });
        // At z = 0 is a rock that is drawn on its own. At z = -3 are as many as one draw call can contain. The figure is at z = 3.
        var square = Square();
        AddRock(0f, isDrawnAlone: true);
        for (var i = 0; i < FastShadowManager.MAX_INSTANCED_COUNT; i++) AddRock(-3f, isDrawnAlone: false);
        camera.Background = Color.White;
        LookDown();
        var figure = AddFigure(new(0f, 3f, 3f), StandingClip);
        Draw(figure);
        Assert.Equal((true, true, true), (HasShadow(-3f), HasShadow(0f), HasShadow(3f)));

        // A figure that is almost invisible has no shadow.
        figure.SetMeshAlpha(0.3f);
        Draw(figure);
        Assert.Equal((true, true, false), (HasShadow(-3f), HasShadow(0f), HasShadow(3f)));
        QualityCtrlMgr.Instance.SetFeatureLevel(FeatureType.Shadow, FeatureLevel.Off);
        Draw(figure);
        Assert.False(HasShadow(-3f));

        void AddRock(float z, bool isDrawnAlone)
        {
            var rock = new GameObject("rock").Add<MeshRenderer>(rock =>
            {
                rock.Mesh = square;
                rock.SharedMaterial = Plain(Color.Red);
            });
            rock.Transform.SetPlace(new(0f, 3f, z), Rotation.Euler(90f, 0f, 0f));
            rock.Object.Add<FastShadowCaster>(caster =>
            {
                // The shadows of all casters with the same mesh share a draw call. A caster without a mesh gets its own.
                caster.mesh = isDrawnAlone ? null : rock.Mesh;
                caster.render = rock;
            });
        }

        // Compares the ground on the side away from the light with that on the other side. A value below 0.5 would mean that the shadow was
        // drawn twice.
        bool HasShadow(float z) => ColorAt(new(3f, 0f, z)).R / ColorAt(new(-3f, 0f, z)).R is > 0.5f and < 0.9f;
    }

    static Material LoadMaterial(string shaderName)
    {
        var source = File.ReadAllBytes($"{shaderFolder}/{shaderName}.shader");
        return new(Shader.Load(source, shaderName, includedFile => File.ReadAllText(Path.Combine(shaderFolder, includedFile)))!);
    }

    /// <summary>Adds a tank that plays a clip of its model.</summary>
    static InstancedThread.Character AddFigure(Vector3 place, int clip)
    {
        var figure = new InstancedThread.Character();
        figure.Init([Name], Color.White);
        figure.PlayAnimation(clip, looping: true, transitionTime: 0f, speedScale: 1f);
        figure.SetTransform(0, place, Quaternion.Identity, Vector3.One);
        return figure;
    }

    /// <summary>Makes a figure carry a blue square, 2 units above its origin.</summary>
    void AttachBlueSquare(InstancedThread.Character figure)
    {
        var place = Matrix.Place(new(0f, 2f, 0f), Quaternion.Identity, Vector3.One);
        figure.AddAttachment(0, place, attachmentIndex: 0, mesh.GetBoneIndex("Hull"));
    }

    void LookDown() => camera.Transform.SetPlace(new(0f, 10f, 0f), Rotation.Euler(90f, 0f, 0f));

    /// <summary>Draws some figures. They appear in the second frame, and the shadows of new props in the third one.</summary>
    /// <remarks>
    /// The pose of a figure is computed in the first frame. A prop is seen for the first time in this frame, and is added to the list of
    /// objects with a shadow in the second one.
    /// </remarks>
    void Draw(params InstancedThread.Character[] figures)
    {
        for (var frame = 0; frame < 3; frame++)
        {
            foreach (var figure in figures) thread.UpdateCharacter(figure, draw: true);
            thread.MainThreadUpdate(0.01f);
            GameLoop.Step(0.01f);
        }
    }

    /// <summary>Returns the colour of the picture at a position in the world.</summary>
    Color ColorAt(Vector3 place)
    {
        var point = camera.WorldToScreen(place);
        return Pixel((int)point.X, (int)point.Y);
    }

    /// <summary>Returns R, G or B for a red, green or blue pixel of any brightness, and a question mark for other colours.</summary>
    char ColorNameAt(Vector3 place) => ColorAt(place) switch
    {
        { R: > 0.05f, G: 0f, B: 0f } => 'R',
        { R: 0f, G: > 0.05f, B: 0f } => 'G',
        { R: 0f, G: 0f, B: > 0.05f } => 'B',
        _ => '?',
    };
}
