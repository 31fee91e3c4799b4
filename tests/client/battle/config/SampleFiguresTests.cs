using System.Text.Json;
using Trelm.Sample.Build;

namespace Trelm.Tests;

/// <summary>What the sample's tables say of figures is there in their models.</summary>
public sealed class SampleFiguresTests : ScriptedTest
{
    [Fact]
    public void Every_figure_has_its_meshes_clips_and_bones()
    {
        var root = AppContext.BaseDirectory;
        while (!File.Exists($"{root}/Trelm.slnx")) root = Path.GetDirectoryName(root)!;
        admin.luaMgr.luaState!.Loader.SearchPaths.Add($"{root}/sample/scripts/?");
        var known = new HashSet<string>();
        foreach (var file in SourceTree.Read([$"{root}/sample"]).Where(file => file.Folder.EndsWith("/instancedunits", StringComparison.Ordinal)))
        {
            file.Prepare?.Invoke();
            if (!file.Path.EndsWith(".prefab", StringComparison.Ordinal)) continue;
            var template = JsonDocument.Parse(file.Read()).RootElement;
            var data = template.GetProperty("AnimationDataSet");
            foreach (var mesh in template.GetProperty("InstancedSkinnedMesh").EnumerateArray().Select(mesh => mesh.GetProperty("m_name").GetString()))
            {
                known.Add($"{mesh}");
                known.UnionWith(data.GetProperty("m_animationData").EnumerateArray().Select(clip => $"{mesh} plays {clip.GetProperty("m_name")}"));
                known.UnionWith(data.GetProperty("m_dictBones").GetProperty("_keys").EnumerateArray().Select(bone => $"{mesh} has {bone}"));
            }
        }
        var wanted = Run<string[]>("""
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
        Assert.True(wanted.Length > 100);
        Assert.Empty(wanted.Except(known));
    }
}
