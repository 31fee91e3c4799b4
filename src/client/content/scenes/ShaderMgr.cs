using Trelm.UI;

namespace Trelm.Content;

/// <summary>Opens the shader bundles, prepares their variants, and knows the shader values that are set every frame.</summary>
public sealed class ShaderMgr
{
    const string UIShaderAB = "assets/trelm/data/shaders_assetbundle";

    static readonly string[] otherShaderAB =
    [
        "assets/trelm/hotfixresources/shaders_assetbundle",
        "assets/trelm/hotfixresources/instancedunits/original/shaders_assetbundle",
        "assets/modules/terrainsystem/renderresources_assetbundle",
    ];

    static ShaderMgr? instance;

    [Exposed] public static int propIDAOSel { get; set; } = -1;
    [Exposed] public static int propIDStatusParam { get; set; } = -1;
    [Exposed] public static int propIDStatusLevel { get; set; } = -1;
    [Exposed] public static int propIDDestoryMin { get; set; } = -1;
    [Exposed] public static int propIDTintColor { get; set; } = -1;

    [Exposed] public static ShaderMgr Instance => instance ??= new();

    public string GetUIShaderAssetBundleName() => UIShaderAB;

    /// <summary>At start, and after each change of the content. What only maps and battles need comes with <see cref="InitOthers"/>.</summary>
    [Exposed]
    public void Init()
    {
        if (ResourcesMgr.Instance.GetLoader() is AssetBundleLoader loader && Open(loader, UIShaderAB) is { } shaders)
        {
            foreach (var variants in shaders.LoadAllAssets<ShaderVariants>()) variants.WarmUp();
            KivuShaderLoader.Init(shaders.assetBundle, [.. shaders.LoadAllAssets<Shader>()]);
        }
        InitPropID();
    }

    /// <summary>Compiles the rest, a little in each frame; call it once the first screen stands, which need not wait for that.</summary>
    public void InitOthers()
    {
        if (ResourcesMgr.Instance.GetLoader() is not AssetBundleLoader loader) return;
        foreach (var name in otherShaderAB)
        {
            if (Open(loader, name) is not { } bundle) continue;
            var lists = bundle.assetBundle!.LoadAllAsync<ShaderVariants>();
            lists.Completed += _ =>
            {
                // newer content may have replaced them meanwhile
                if (!bundle.IsOpen) return;
                foreach (var variants in lists.Result) Routine.Start(variants.WarmUpInSteps());
            };
        }
    }

    [Exposed] public void Reset() => KivuShaderLoader.Reset();

    public static void InitPropID()
    {
        propIDAOSel = ShaderProperty.Id("_AOSel");
        propIDStatusParam = ShaderProperty.Id("_StatusParam");
        propIDStatusLevel = ShaderProperty.Id("_StatusLevel");
        propIDDestoryMin = ShaderProperty.Id("_DestorMin");
        propIDTintColor = ShaderProperty.Id("_TintColor");
    }

    /// <summary>Opens a bundle for good; null where it cannot be opened.</summary>
    static LoadedAssetBundle? Open(AssetBundleLoader loader, string name)
    {
        var bundle = loader.LoadAssetBundle(name);
        bundle.BindBundle(name);
        return bundle.IsOpen ? bundle : null;
    }
}
