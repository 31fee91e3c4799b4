namespace Trelm.Tools;

/// <summary>
/// Counts the objects in the loaded scenes by name, in three lists: the scenes' own objects, copies of templates, and objects with a
/// particle system.
/// </summary>
static class SceneCensus
{
    /// <summary>The engine adds this ending to the name of each copied object.</summary>
    const string CopySuffix = "(Clone)";

    /// <summary>
    /// Counts the objects in the loaded scenes by name, and writes the result to CSV files in the folder. A line contains the name, the
    /// number of objects, and how many of them are active.
    /// </summary>
    public static void Write(string folder)
    {
        Dictionary<string, (int Count, int Active)> sceneObjects = [], copies = [], particles = [];
        var transforms = Scenes.FindAll<Transform>(includeInactive: true);
        foreach (var transform in transforms)
        {
            var name = transform.Name.Replace(CopySuffix, "");
            var isCopy = transform.Name.EndsWith(CopySuffix, StringComparison.Ordinal);
            Count(isCopy ? copies : sceneObjects);
            if (transform.Get<ParticleSystem>() != null) Count(particles);

            // Counts the current object in a list.
            void Count(Dictionary<string, (int Count, int Active)> list)
            {
                var (count, active) = list.GetValueOrDefault(name);
                list[name] = (count + 1, active + (transform.Object.ActiveInHierarchy ? 1 : 0));
            }
        }
        Save("SceneObjects", sceneObjects);
        Save("InstantiatedObjects", copies);
        Save("Particles", particles);
        var particleCount = particles.Values.Sum(static entry => entry.Count);
        Log.Info($"{transforms.Count} objects, {particleCount} with particles: listed in {Path.GetFullPath(folder)}");

        void Save(string name, Dictionary<string, (int Count, int Active)> list)
        {
            var lines = list.Select(static entry => $"{entry.Key},{entry.Value.Count},{entry.Value.Active}");
            File.WriteAllLines($"{folder}/{name}.csv", lines);
        }
    }
}
