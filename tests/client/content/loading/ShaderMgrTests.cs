using Trelm.Content;
using Trelm.UI;

namespace Trelm.Tests;

public class ShaderMgrTests : LoadingFixture
{
    const string UIBundle = "assets/trelm/data/shaders_assetbundle";

    [Fact]
    public void The_shaders_of_the_UI_are_compiled_and_their_bundle_stays_open()
    {
        var writer = new BundleWriter(UIBundle);
        writer.Add(
            "assets/trelm/data/shaders/ui.shadervariants",
            """[{ "shader": "./glow.shader" }, { "shader": "Unlit/Color", "instanced": true }]"""u8.ToArray());
        writer.Add("assets/trelm/data/shaders/glow.shader", """
            { "name": "Sample/Glow" }
            #vertex
            void main() { gl_Position = vec4(0.0); }
            #fragment
            void main() { result = vec4(1.0); }
            """u8.ToArray());
        writer.Write($"{PackageFolder}/{UIBundle}");

        ShaderMgr.Instance.Init();
        // The references are one that keeps the bundle open, one for the list of variants, and one for the shader.
        Assert.Equal(3, Loader.LoadedBundles[UIBundle].referCount);
        Assert.True(Loader.LoadedBundles[UIBundle].assetBundle!.LoadAll<ShaderVariants>()[0].IsWarmedUp);
        Assert.NotNull(KivuShaderLoader.LoadShader("Sample/Glow"));
        // The shader of the buildings spells this property "_DestorMin".
        Assert.Equal(ShaderProperty.Id("_DestorMin"), ShaderMgr.propIDDestoryMin);
        Assert.Equal(ShaderProperty.Id("_TintColor"), ShaderMgr.propIDTintColor);
        Assert.Empty(Errors);
        // The three other bundles do not exist in this test, which is logged.
        ShaderMgr.Instance.InitOthers();
        Assert.Equal(3, Errors.Count);
        ShaderMgr.Instance.Reset();
    }

    [Fact]
    public void A_soft_link_keeps_its_asset_loaded_from_its_first_use_until_it_is_unlinked()
    {
        var link = new ObjectSoftLinker { assetPath = "assets/a1.txt" };
        var text = link.GetTarget<TextAsset>();
        Assert.Same(text, link.GetTarget<TextAsset>());
        // The cache itself has one reference, and the link has another.
        Assert.Equal(1 + 1, Manager.GetAssetProxy("assets/a1.txt")!.referCount);
        link.Unlink();
        Assert.Equal(1, Manager.GetAssetProxy("assets/a1.txt")!.referCount);

        // The link keeps its path, so it can load the asset again. A link without a path has no asset.
        Assert.Same(text, link.GetTarget<TextAsset>());
        Assert.Null(new ObjectSoftLinker().GetTarget<TextAsset>());
    }
}
