using Trelm.Content;
using Trelm.Shell;

namespace Trelm.Tests;

/// <summary>Tests how a part of a 2D character gets another mesh.</summary>
public sealed class FigurePieceTests : LoadingFixture
{
    [Fact]
    public void Character_keeps_the_last_requested_mesh_when_an_earlier_one_loads_late()
    {
        const string Late = "assets/late.asset", Ready = "assets/ready.asset";
        // The bundle "hats" contains one of the meshes, and needs no other bundle.
        Install(new() { ["hats"] = [] }, (Late, "hats"));
        WriteBundle(PackageFolder, "hats", """{ "type": "SpriteMesh" }""", Late);
        var ready = new SpriteMesh();
        Manager.AddAsset(Ready, ready);
        // The parts of a character, such as its hat, lie below an object with the name "Mesh".
        GameObject officer = new("officer"), meshRoot = new("Mesh"), hat = new("hat", typeof(SpriteMeshInstance));
        meshRoot.Transform.SetParent(officer.Transform);
        hat.Transform.SetParent(meshRoot.Transform);

        // The first mesh has to be loaded from a bundle. The second one is in memory already, so it appears first.
        LuaAssistantCommonUtil.SetRepleaceObjMesh(officer, "hat", Late);
        LuaAssistantCommonUtil.SetRepleaceObjMesh(officer, "hat", Ready);
        // Wait until the first mesh has been loaded, too. The character must ignore it.
        SpriteMesh? arrived = null;
        Manager.LoadAsync<SpriteMesh>(Late, late => arrived = late);
        RunUntil(() => arrived is not null);
        Assert.Same(ready, hat.Get<SpriteMeshInstance>()!.SpriteMesh);
    }
}
