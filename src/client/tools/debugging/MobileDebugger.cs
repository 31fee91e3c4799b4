using System.Text;
using Trelm.Content;
using Trelm.Foundation;
using Trelm.Map;

namespace Trelm.Tools;

/// <summary>
/// A panel for developers, drawn over the game. It shows the frame rate and the used memory, switches parts of the picture on and off, sets
/// quality levels, and logs each change. The A key hides or shows it.
/// </summary>
public sealed partial class MobileDebugger : MonoSingletonT<MobileDebugger>
{
    /// <summary>The frame rates that can be selected. Each value is a number of frames per second.</summary>
    public enum FPSMode { FPS_15 = 15, FPS_30 = 30, FPS_60 = 60, FPS_Free = 250 }

    public enum VSyncMode { Off, OneVBlank, SecondVBlank }

    /// <summary>The resolutions of textures that can be selected. Each value is the number of mip levels that are skipped.</summary>
    public enum TextureQuality { Full_Res, Half_Res, Quarter_Res, Eighth_Res }

    public enum AreaBorderLevel { Hide, Low, High }
    public enum ResourceUnloadType { Normal, Immediate, Immediate_NoCache, Infinite }

    /// <summary>The key under which the quality level is stored.</summary>
    const string LevelKey = "CurrentQualityLevel";

    /// <summary>File with the paths of the assets that the button "Loading Test" loads, one in each line.</summary>
    const string LoadingList = "loading_res.txt";

    /// <summary>The text of the panel's log.</summary>
    readonly StringBuilder stringBuilder = new(4096);

    /// <summary>The assets that the button "Loading Test" has loaded.</summary>
    readonly List<EngineObject> loadingObjects = new(16);
    FeatureShadow? shadowFeature;
    string log = "", headline = "";

    /// <summary>Seconds since the headline, which shows the frame rate, was updated.</summary>
    float updateTime;

    /// <summary>Smoothed time between two frames, in seconds.</summary>
    float deltaTime;

    /// <summary>Seconds between two updates of the headline, which shows the frame rate and the used memory.</summary>
    public float updateInterval = 0.3f;

    /// <summary>Shaders for terrain with 1, 2 and 4 layers. They replace the usual shaders if those are not found by their names.</summary>
    public Shader? terrain1Layer, terrain2Layer, terrain4Layer;

    /// <summary>
    /// The light that the "Lighting" toggle switches on and off. When none is set, the first light in the loaded scenes is used.
    /// </summary>
    public Light? mainLight;

    /// <summary>Limits the frame rate.</summary>
    public void ChangeFPSMode(FPSMode mode)
    {
        fpsMode = mode;
        if (App.TargetFrameRate == (int)mode) return;
        App.TargetFrameRate = (int)mode;
        Log($"ChangeFPS: {App.TargetFrameRate}", logToConsole: false);
    }

    /// <summary>Changes the resolution of all textures.</summary>
    public void ChangeTextureQuality(TextureQuality texQ)
    {
        textureQuality = texQ;
        if (Texture.SkippedMipLevels == (int)texQ) return;
        Texture.SkippedMipLevels = (int)texQ;
        Log($"ChangeTextureQuality: {texQ}", logToConsole: false);
    }

    /// <summary>Changes the quality of all features at once.</summary>
    /// <param name="qlevel">A <see cref="FeatureLevel"/> as a number, from 0 (off) to 3 (high).</param>
    public void ChangeQualityLevel(int qlevel)
    {
        if (featureLevel == (FeatureLevel)qlevel) return;
        featureLevel = (FeatureLevel)qlevel;
        QualityCtrlMgr.Instance.ToggleLevels(featureLevel);
        Log($"ChangeQualityLevel: {featureLevel}", logToConsole: false);
    }

    /// <summary>Shows or hides the fog of war.</summary>
    public void ToggleFOW(bool fog)
    {
        if (FogOfWarManager.Existing is not { } manager || manager.render == fog) return;
        manager.render = enableFow = fog;
        Log($"ToggleFog: {fog}", logToConsole: false);
    }

    /// <summary>Switches the main light on or off.</summary>
    public void ToggleLight(bool light)
    {
        if (light == enableLighting) return;
        enableLighting = light;
        if (mainLight == null) mainLight = Scenes.Find<Light>();
        if (mainLight != null) mainLight.Object.SetActive(light);
        Log($"ToggleLighting: {light}", logToConsole: false);
    }

    /// <summary>Adds a line to the panel's own log.</summary>
    /// <param name="logToConsole">Has no effect. The parameter remains because callers pass it.</param>
    public void Log(string str, bool logToConsole) => log = stringBuilder.AppendLine(str).ToString();

    public void Clear()
    {
        stringBuilder.Clear();
        log = "";
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        Gui.Start();
    }

    /// <summary>
    /// Shows the current settings, registers callbacks to notice when other code changes them, and finds the terrain shaders that the panel
    /// offers.
    /// </summary>
    protected override void OnStarted()
    {
        var savedLevel = KeyValueStore.GetInt(LevelKey, (int)FeatureLevel.High);
        featureLevel = (FeatureLevel)Math.Clamp(savedLevel, (int)FeatureLevel.Off, (int)FeatureLevel.High);
        var quality = QualityCtrlMgr.Instance;
        quality.RegistChangeEvent(FeatureType.FPS, _ => ChangeFPSMode(ModeFor(App.TargetFrameRate)));
        // This calls the listener that was just registered, so that the panel shows the current frame rate.
        quality.RefreshFeature(FeatureType.FPS);
        quality.RegistChangeEvent(FeatureType.Texture, _ => ChangeTextureQuality((TextureQuality)Texture.SkippedMipLevels));
        // Show the current texture quality, too. RefreshFeature() would not only show it, but also set it again.
        ChangeTextureQuality((TextureQuality)Texture.SkippedMipLevels);
        shadowFeature = quality.GetFeature<FeatureShadow>(FeatureType.Shadow);
        terrainShader =
        [
            Shader.Find("Modules/TerrainSystem/TerrainBakedBlend1Layer") ?? terrain1Layer,
            Shader.Find("Modules/TerrainSystem/TerrainBakedBlend2Layer") ?? terrain2Layer,
            Shader.Find("Modules/TerrainSystem/TerrainBakedBlend") ?? terrain4Layer,
        ];
    }

    protected override void OnDestroyed()
    {
        QualityCtrlMgr.Instance.RegistChangeEvent(FeatureType.FPS, null);
        QualityCtrlMgr.Instance.RegistChangeEvent(FeatureType.Texture, null);
        base.OnDestroyed();
    }

    /// <summary>Updates the headline, and shows or hides everything when the A key is pressed.</summary>
    protected override void OnFrame()
    {
        // Smooth the time between frames, so that the displayed frame rate does not jump.
        deltaTime += (Clock.UnscaledDelta - deltaTime) * 0.1f;
        updateTime += Clock.Delta;
        if (updateTime >= updateInterval)
        {
            updateTime = 0f;
            headline = $"FPS:{MathF.Floor(1f / deltaTime)} Mem: {DebugUtil.GetReadableMemStr(DebugUtil.GetMemAllocated())}.";
        }
        if (Input.WasReleased(Key.A)) isDrawUI = !isDrawUI;
    }

    /// <summary>
    /// Returns the <see cref="FPSMode"/> that the panel shows for a frame rate. All rates below 30 are shown as 15, and those above 30
    /// as unlimited, except for 60.
    /// </summary>
    static FPSMode ModeFor(int frameRate) => frameRate switch
    {
        < 30 => FPSMode.FPS_15,
        30 => FPSMode.FPS_30,
        60 => FPSMode.FPS_60,
        _ => FPSMode.FPS_Free,
    };

    /// <summary>Replaces the log by information about the device.</summary>
    void ShowSystem()
    {
        Clear();
        // The format of the render target is always ARGB32 here, because only phones use one with 16 bits per pixel.
        var device = $"Device Model: {Device.Model}\nSystem Memory: {Device.MemorySize}MB\n";
        Log($"{device}Graphic Device Name: {Graphics.DeviceName}\nDiffuseRT Format: ARGB32\n", logToConsole: false);
    }

    /// <summary>Loads all assets in <see cref="LoadingList"/>.</summary>
    void TestLoading()
    {
        var list = $"{App.PersistentDataPath}/{LoadingList}";
        if (!File.Exists(list)) return;
        foreach (var path in File.ReadLines(list))
            if (ResourcesMgr.Instance.Load<EngineObject>(path, autoRef: true) is { } asset) loadingObjects.Add(asset);
    }

    /// <summary>Destroys the assets that the loading test has loaded, even if other objects still use them.</summary>
    void TestUnloading()
    {
        foreach (var asset in loadingObjects)
            if (asset.IsAlive()) DestroyNow(asset);
        loadingObjects.Clear();
    }

    /// <summary>Releases unused assets, and logs how long this took and how much memory it has released.</summary>
    void UnloadUnused()
    {
        // Collect garbage before both measurements, so that only the released assets make a difference.
        GC.Collect();
        var memoryBefore = DebugUtil.GetMemAllocated();
        DebugUtil.StartPerf();
        Bundle.CollectUnused();
        DebugUtil.StopPerf(out var time);
        GC.Collect();
        var releasedMemory = DebugUtil.GetReadableMemStr(memoryBefore - DebugUtil.GetMemAllocated());
        Log($"UnloadUnusedAsset: {time}ms, Release Memory: {releasedMemory}.", logToConsole: false);
    }
}
