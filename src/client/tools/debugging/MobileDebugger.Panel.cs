using Trelm.Content;
using Trelm.Foundation;
using Trelm.Map;
using Trelm.Scripts;
using Trelm.Shell;
using Trelm.UI;

namespace Trelm.Tools;

/// <summary>
/// Draws the panel. Its sizes are given in units, so that it looks the same on all screens: a screen is at least 360 units wide and 640
/// units high, and <see cref="scale"/> converts units to pixels.
/// </summary>
public sealed partial class MobileDebugger
{
    /// <summary>Height of a row, in units that <see cref="scale"/> converts to pixels.</summary>
    const float RowHeight = 20f;

    /// <summary>Distances of the panel from the edges of the screen, in units that <see cref="scale"/> converts to pixels.</summary>
    const float SideMargin = 45f, TopMargin = 62f, BottomMargin = 20f;

    /// <summary>Distance of the headline from the top of the screen, in units that <see cref="scale"/> converts to pixels.</summary>
    const float HeadlineTop = 40f;

    static readonly Color background = new(0.06f, 0.09f, 0.08f, 0.8f);

    /// <summary>Names of the terrain shaders in the drop-down list, in the order of <see cref="terrainShader"/>.</summary>
    static readonly string[] terrainNames = ["1Layer", "2Layer", "4Layer"];

    readonly GUIComboBoxEnum frameRatePop = new(typeof(FPSMode));
    readonly GUIComboBoxEnum textureQualityPop = new(typeof(TextureQuality));
    readonly GUIComboBoxEnum borderLevelPop = new(typeof(AreaBorderLevel));
    readonly GUIComboBoxEnum unloadPop = new(typeof(ResourceUnloadType));
    readonly GUIComboBoxEnum featurePop = new(typeof(FeatureLevel));
    readonly GUIComboBox terrainShaderPop = new(terrainNames);

    /// <summary>Names of the scroll areas in the loaded scenes. Empty unless the toggle "Debug Scroll View" is on.</summary>
    readonly List<string> scrollViews = [];

    /// <summary>Shaders for terrain with 1, 2 and 4 layers.</summary>
    Shader?[] terrainShader = new Shader?[3];
    bool showConsole, isDrawUI = true;
    bool enableFow = true, enableShadow = true, enableLighting = true;
    bool enableTerrain = true, enableWater = true, enableBank = true, enableBankModel = true;
    bool enableDebugScrollView;
    FPSMode fpsMode = FPSMode.FPS_30;
    TextureQuality textureQuality;
    AreaBorderLevel borderLevel = AreaBorderLevel.High;
    ResourceUnloadType unloadType;
    FeatureLevel featureLevel = FeatureLevel.High;
    int terrainShaderIdx = 2, scrollViewSelection;
    float dynamicResolutionScale = 1f;

    /// <summary>Number of pixels for one unit. All sizes of the panel are given in units, and grow with the screen.</summary>
    float scale;
    Vector2 scrollPos;

    /// <summary>Arranges the controls of the panel in rows.</summary>
    GuiRows rows;

    public Font? font;
    public int fontSize = 11;

    /// <summary>True while the panel is open. Otherwise only its headline is visible.</summary>
    public bool showDebugger;

    /// <summary>Draws the headline, and the panel below it while the panel is open.</summary>
    protected override void OnGui()
    {
        if (!isDrawUI) return;
        if (font != null) Gui.Font = font;
        // The sizes of the panel are made for a screen of 360 × 640 units. Convert them so that the panel fits on this screen.
        scale = MathF.Min(Screen.Width / 360f, Screen.Height / 640f);
        Gui.FontSize = (int)(fontSize * scale);
        var previousBackground = Gui.BackgroundColor;
        Gui.BackgroundColor = background;
        Rect headlineArea = new(SideMargin * scale, HeadlineTop * scale, 200f * scale, RowHeight * scale);
        showDebugger = Gui.Toggle(headlineArea, showDebugger, headline);
        if (showDebugger)
        {
            var width = Screen.Width - 2f * SideMargin * scale;
            var height = Screen.Height - (TopMargin + BottomMargin) * scale;
            DrawPanel(new(SideMargin * scale, TopMargin * scale, width, height));
        }
        Gui.BackgroundColor = previousBackground;
    }

    /// <summary>Draws all controls of the panel from top to bottom.</summary>
    void DrawPanel(Rect panel)
    {
        rows = new(panel, RowHeight * scale);
        DrawSwitches();
        DrawLists();
        DrawTests();
        DrawConsole(panel);
    }

    /// <summary>Draws the toggles that switch parts of the picture on and off.</summary>
    void DrawSwitches()
    {
        // The first argument of each toggle is its width. "FOW" stands for the fog of war.
        DebugUtil.enableLog = Toggle(50f, "Log", DebugUtil.enableLog);
        if (Toggle(50f, "FOW", enableFow) != enableFow) ToggleFOW(!enableFow);
        if (Toggle(60f, "Shadow", enableShadow) != enableShadow)
        {
            enableShadow = !enableShadow;
            shadowFeature?.ToggleFeature(enableShadow ? featureLevel : FeatureLevel.Off, force: true);
        }
        ToggleLight(Toggle(60f, "Lighting", enableLighting));
        rows.Break();

        enableTerrain = Toggle(60f, "Terrain", enableTerrain);
        enableWater = Toggle(60f, "Water", enableWater);
        enableBank = Toggle(60f, "Bank", enableBank);
        enableBankModel = Toggle(100f, "BankModel", enableBankModel);
        rows.Break();
        if (World2D.Instance is { } world)
        {
            world.showTerrain = enableTerrain;
            world.showOcean = enableWater;
            world.showBank = enableBank;
            world.showBankModel = enableBankModel;
            // Usually terrain and water cover the whole picture. Without them, the last picture would stay visible.
            if (!enableTerrain || !enableWater) ClearCamera();
        }

        SwitchRoot("2D UI", UiModuleMgr.Instance.UiRootTrans);
        SwitchRoot("3D UI", MapMgr.Instance.UI3DRoot);
        rows.Break();

        // Draws a toggle that shows or hides all objects below a root object.
        void SwitchRoot(string name, Transform? root)
        {
            var isOn = root == null || root.Object.ActiveSelf;
            if (Toggle(60f, name, isOn) != isOn && root != null) root.Object.SetActive(!isOn);
        }
    }

    /// <summary>Draws the drop-down lists for quality levels, and the slider for the resolution.</summary>
    void DrawLists()
    {
        var shaderIndex = Choose(terrainShaderPop, terrainShaderIdx);
        if (shaderIndex != terrainShaderIdx) ChangeTerrainShader(shaderIndex);
        var rate = (FPSMode)Choose(frameRatePop, (int)fpsMode);
        if (rate != fpsMode) ChangeFPSMode(rate);
        rows.Break();

        var level = (FeatureLevel)Choose(featurePop, (int)featureLevel);
        if (level != featureLevel && LuaMgr.Running is { } scripts)
        {
            featureLevel = level;
            LuaFunctionCallUtil.Call(scripts.LuaFuncSetQuality, (int)level);
            // The new quality level can have another frame rate. Apply the rate again, so that the list of frame rates in this panel shows
            // it.
            QualityCtrlMgr.Instance.RefreshFeature(FeatureType.FPS);
        }
        var textures = (TextureQuality)Choose(textureQualityPop, (int)textureQuality);
        if (textures != textureQuality) ChangeTextureQuality(textures);
        rows.Break();

        var borders = (AreaBorderLevel)Choose(borderLevelPop, (int)borderLevel);
        if (borders != borderLevel && World2D.Instance is { } world)
        {
            borderLevel = borders;
            world.showAreaBorder = borders != AreaBorderLevel.Hide;
            // At level 1, the colour and the opacity of the borders have separate textures. At level 0, they share one.
            var renderLevel = borders == AreaBorderLevel.High ? 1 : 0;
            if (world.showAreaBorder) world.InitBorderRender(renderLevel, downScale: 1);
        }
        var unload = (ResourceUnloadType)Choose(unloadPop, (int)unloadType);
        if (unload != unloadType) SetUnloadType(unload);
        rows.Break();

        Gui.Label(rows.Next(100f * scale), "DynamicScale:");
        var resolution = Gui.Slider(rows.Next(), dynamicResolutionScale, 0.1f, 1f);
        rows.Break();
        if (resolution == dynamicResolutionScale) return;
        dynamicResolutionScale = resolution;
        if (DynamicResolutionCtrl.Instance is { } control) control.dynamicScale = resolution;
        // The texture in which the camera draws still contains the picture in the old resolution, so let the camera clear it.
        ClearCamera();
    }

    /// <summary>Draws the buttons that log information and test how assets are loaded and released.</summary>
    void DrawTests()
    {
        if (Button("System Info")) ShowSystem();
        if (Button("Output Scene Infos")) SceneCensus.Write(App.PersistentDataPath);
        rows.Break();
        if (Button("Loading Test")) TestLoading();
        if (Button("Unload Test")) TestUnloading();
        rows.Break();
        if (Button("UnloadUnusedAssets")) UnloadUnused();
        if (Button("Unload All")) ResourcesMgr.Instance.UnloadAll();
        rows.Break();

        var isOn = Toggle(150f, "Debug Scroll View", enableDebugScrollView);
        rows.Break();
        if (isOn != enableDebugScrollView)
        {
            scrollViews.Clear();
            if (isOn) scrollViews.AddRange(Scenes.FindAll<ScrollArea>().Select(static area => area.Name));
            enableDebugScrollView = isOn;
        }
        // List the names of the scroll areas. Selecting one of them only highlights its name.
        for (var i = 0; i < scrollViews.Count; i++)
        {
            if (Gui.Toggle(rows.Next(), i == scrollViewSelection, scrollViews[i])) scrollViewSelection = i;
            rows.Break();
        }
    }

    /// <summary>Draws the log of the panel in the space that is left below the other controls.</summary>
    void DrawConsole(Rect panel)
    {
        if (showConsole)
        {
            // Below the log, leave room for the row with the toggle and the button, and for an empty row at the end of the panel.
            var heightBelowLog = 2f * RowHeight * scale;
            var remainingHeight = panel.Height - rows.Height - heightBelowLog;
            var area = rows.Next(height: MathF.Max(RowHeight * scale, remainingHeight));
            var lineCount = log.AsSpan().Count('\n') + 1;
            // A line is 1.5 times as high as its letters.
            var contentHeight = MathF.Max(area.Height, lineCount * Gui.FontSize * 1.5f);
            scrollPos = Gui.BeginScroll(area, scrollPos, new(area.Width, contentHeight));
            Gui.TextArea(new(0f, 0f, area.Width, contentHeight), log);
            Gui.EndScroll();
            rows.Break();
        }
        showConsole = Toggle(60f, "Console", showConsole);
        if (showConsole && Gui.Button(rows.Next(80f * scale), "Clear Log")) Clear();
    }

    /// <summary>Draws the terrain with another shader, if the map has a terrain and the shader exists.</summary>
    void ChangeTerrainShader(int index)
    {
        if (World2D.Instance?.mapInst?.mapInfo.GetTerrainMaterial(useBakedNormal: true) is not { } terrainMaterial) return;
        if (terrainShader[index] is not { } shader) return;
        terrainShaderIdx = index;
        terrainMaterial.Shader = shader;
    }

    /// <summary>Changes how soon unused assets, objects and pools are released: as usual, never (-1), or almost at once.</summary>
    /// <remarks>
    /// All times are in seconds. The memory of unloaded assets is freed when their number has reached <c>unloadUnusedCount</c>, but at most
    /// once in <c>unloadUnusedTime</c>.
    /// </remarks>
    void SetUnloadType(ResourceUnloadType type)
    {
        unloadType = type;
        switch (type)
        {
            case ResourceUnloadType.Normal:
                LuaAssistantCommonUtil.SetResourceAutoMergeTime(
                    assetUnloadTime: 15f, instanceDestroyTime: 15f, poolDeinitTime: 15f, unloadUnusedCount: 10, unloadUnusedTime: 120f,
                    unloadAllCache: false);
                break;
            case ResourceUnloadType.Infinite:
                LuaAssistantCommonUtil.SetResourceAutoMergeTime(
                    assetUnloadTime: -1f, instanceDestroyTime: -1f, poolDeinitTime: -1f, unloadUnusedCount: -1, unloadUnusedTime: -1f,
                    unloadAllCache: false);
                break;
            default:
                var isWithoutCache = type == ResourceUnloadType.Immediate_NoCache;
                LuaAssistantCommonUtil.SetResourceAutoMergeTime(
                    assetUnloadTime: 0.1f, instanceDestroyTime: 0.1f, poolDeinitTime: 0.1f, unloadUnusedCount: 1, unloadUnusedTime: 0.1f,
                    unloadAllCache: isWithoutCache);
                break;
        }
    }

    /// <summary>Makes the main camera clear the picture before each frame.</summary>
    static void ClearCamera()
    {
        if (MapMgr.Instance.MainCamera is { } camera && camera.IsAlive()) camera.Clear = ClearMode.ColorAndDepth;
    }

    /// <summary>Width of a control that takes half of a row, in pixels. It leaves room for half of the gap between two controls.</summary>
    float HalfRow => (Screen.Width - 2f * SideMargin * scale) * 0.5f - 1f;

    /// <summary>Draws a toggle, and returns whether it is on now.</summary>
    /// <param name="width">Width in units, which <see cref="scale"/> converts to pixels.</param>
    bool Toggle(float width, string text, bool isOn) => Gui.Toggle(rows.Next(width * scale), isOn, text);

    /// <summary>Draws a button in half a row, and returns true when it is pressed.</summary>
    bool Button(string text) => Gui.Button(rows.Next(HalfRow), text);

    /// <summary>
    /// Draws a drop-down list in half a row and returns the selected entry. An open list makes the row higher, so that it does not cover
    /// the rows below.
    /// </summary>
    int Choose(GUIComboBox box, int selected) =>
        box.Show(rows.Next(HalfRow, box.GetHeight(RowHeight * scale)) with { Height = RowHeight * scale }, selected);
}
