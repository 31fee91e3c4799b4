using Trelm.Content;
using Trelm.UI;

namespace Trelm.Tests;

public class ShaderMgrTests : LoadingFixture
{
    const string UIBundle = "assets/trelm/data/shaders_assetbundle";

    [Fact]
    public void Shader_bundles_are_warmed_up_and_stay_open()
    {
        var writer = new BundleWriter(UIBundle);
        writer.Add("assets/trelm/data/shaders/ui.shadervariants", """[{ "shader": "./glow.shader" }, { "shader": "Unlit/Color", "instanced": true }]"""u8.ToArray());
        writer.Add("assets/trelm/data/shaders/glow.shader", """
            { "name": "Sample/Glow" }
            #vertex
            void main() { gl_Position = vec4(0.0); }
            #fragment
            void main() { result = vec4(1.0); }
            """u8.ToArray());
        writer.Write($"{PackageFolder}/{UIBundle}");

        ShaderMgr.Instance.Init();
        // one hold of its own, one for the list, one for the shader
        Assert.Equal(3, Loader.LoadedBundles[UIBundle].referCount);
        Assert.True(Loader.LoadedBundles[UIBundle].assetBundle!.LoadAll<ShaderVariants>()[0].IsWarmedUp);
        Assert.NotNull(KivuShaderLoader.LoadShader("Sample/Glow"));
        // one is spelt as the buildings' shader has it
        Assert.Equal((ShaderProperty.Id("_TintColor"), ShaderProperty.Id("_DestorMin")), (ShaderMgr.propIDTintColor, ShaderMgr.propIDDestoryMin));
        Assert.Empty(Errors);
        // the three other bundles are missing here, and said to be
        ShaderMgr.Instance.InitOthers();
        Assert.Equal(3, Errors.Count);
        ShaderMgr.Instance.Reset();
    }

    [Fact]
    public void A_soft_link_holds_its_asset_between_first_use_and_unlinking()
    {
        var link = new ObjectSoftLinker { assetPath = "assets/a1.txt" };
        var text = link.GetTarget<TextAsset>();
        Assert.Same(text, link.GetTarget<TextAsset>());
        Assert.Equal(2, Manager.GetAssetProxy("assets/a1.txt")!.referCount);
        link.Unlink();
        Assert.Equal(1, Manager.GetAssetProxy("assets/a1.txt")!.referCount);
        Assert.Same(text, link.GetTarget<TextAsset>());
        Assert.Null(new ObjectSoftLinker().GetTarget<TextAsset>());
    }
}
