using Trelm.Content;
using Trelm.Shell;

namespace Trelm.Tests;

public sealed class FigurePieceTests : LoadingFixture
{
    [Fact]
    public void A_figure_wears_what_it_was_given_last_however_late_the_first_arrives()
    {
        const string Late = "assets/late.asset", Ready = "assets/ready.asset";
        Install(new() { ["hats"] = [] }, (Late, "hats"));
        WriteBundle(PackageFolder, "hats", """{ "type": "SpriteMesh" }""", Late);
        var ready = new SpriteMesh();
        Manager.AddAsset(Ready, ready);
        GameObject officer = new("officer"), meshes = new("Mesh"), piece = new("hat", typeof(SpriteMeshInstance));
        meshes.Transform.SetParent(officer.Transform);
        piece.Transform.SetParent(meshes.Transform);

        LuaAssistantCommonUtil.SetRepleaceObjMesh(officer, "hat", Late);
        LuaAssistantCommonUtil.SetRepleaceObjMesh(officer, "hat", Ready);
        SpriteMesh? arrived = null;
        Manager.LoadAsync<SpriteMesh>(Late, late => arrived = late);
        RunUntil(() => arrived is not null);
        Assert.Same(ready, piece.Get<SpriteMeshInstance>()!.SpriteMesh);
    }
}
