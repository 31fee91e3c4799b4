using System.Text.Json;
using Trelm.Sample.Build;

namespace Trelm.Tests;

/// <summary>Checks that the models of the sample contain everything to which the sample's configuration of figures refers.</summary>
public sealed class SampleFiguresTests : ScriptedTest
{
    [Fact]
    public void Models_have_all_configured_meshes_clips_and_bones()
    {
        // Find the folder of the project.
        var root = AppContext.BaseDirectory;
        while (!File.Exists($"{root}/Trelm.slnx")) root = Path.GetDirectoryName(root)!;
        admin.luaMgr.luaState!.Loader.SearchPaths.Add($"{root}/sample/scripts/?");

        // Each entry is the name of a mesh, or a text such as "mesh plays clip" or "mesh has bone".
        var existing = new HashSet<string>();
        foreach (var file in SourceTree.Read([$"{root}/sample"]))
        {
            if (!file.Folder.EndsWith("/instancedunits", StringComparison.Ordinal)) continue;
            // Compute the animations of the model, as the build does before it reads the files. The template (.prefab) contains them.
            file.Prepare?.Invoke();
            if (!file.Path.EndsWith(".prefab", StringComparison.Ordinal)) continue;
            var template = JsonDocument.Parse(file.Read()).RootElement;
            var data = template.GetProperty("AnimationDataSet");
            var clips = data.GetProperty("m_animationData");
            var bones = data.GetProperty("m_dictBones").GetProperty("_keys");
            foreach (var component in template.GetProperty("InstancedSkinnedMesh").EnumerateArray())
            {
                var mesh = component.GetProperty("m_name").GetString();
                existing.Add($"{mesh}");
                existing.UnionWith(clips.EnumerateArray().Select(clip => $"{mesh} plays {clip.GetProperty("m_name")}"));
                existing.UnionWith(bones.EnumerateArray().Select(bone => $"{mesh} has {bone}"));
            }
        }
        var configured = Run<string[]>("""
            local wanted, Meshes = {}, require 'GameData.Meshes'
            local function want(text) wanted[#wanted + 1] = text end
            for _, mesh in pairs(Meshes) do
                for _, part in ipairs(mesh.meshes) do want(part[1]) end
                for _, clip in pairs(mesh.clips) do want(mesh.meshes[1][1] .. ' plays ' .. clip) end
            end
            for _, table in ipairs { 'Points', 'Attachments' } do
                for _, place in pairs(require('GameData.' .. table)) do want(place.mesh .. ' has ' .. place.bone) end
            end
            return wanted
            """);
        // The sample has more than 100 entries. With fewer, the script above has not found all tables.
        Assert.True(configured.Length > 100);
        Assert.Empty(configured.Except(existing));
    }
}
