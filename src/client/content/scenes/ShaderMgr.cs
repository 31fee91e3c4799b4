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

    /// <summary>At start, and after each change of the content.</summary>
    [Exposed]
    public void Init()
    {
        if (ResourcesMgr.Instance.GetLoader() is AssetBundleLoader loader)
        {
            if (WarmUp(loader, UIShaderAB) is { } shaders) KivuShaderLoader.Init(shaders.assetBundle, [.. shaders.LoadAllAssets<Shader>()]);
            foreach (var name in otherShaderAB) WarmUp(loader, name);
        }
        InitPropID();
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

    /// <summary>Opens a bundle for good and compiles what its lists name; null where it cannot be opened.</summary>
    static LoadedAssetBundle? WarmUp(AssetBundleLoader loader, string name)
    {
        var bundle = loader.LoadAssetBundle(name);
        bundle.BindBundle(name);
        if (!bundle.IsOpen) return null;
        foreach (var variants in bundle.LoadAllAssets<ShaderVariants>()) variants.WarmUp();
        return bundle;
    }
}
