namespace Trelm.Tools;

/// <summary>
/// Counts the objects in the loaded scenes by name, in three lists: the scenes' own objects, copies of templates, and objects with a
/// particle system.
/// </summary>
static class SceneCensus
{
    /// <summary>The engine adds this ending to the name of each copied object.</summary>
    const string Copy = "(Clone)";

    /// <summary>
    /// Writes each list to a CSV file in the folder. A line contains the name, the number of objects, and how many of them are active.
    /// </summary>
    public static void Write(string folder)
    {
        Dictionary<string, (int Count, int Active)> own = [], copies = [], particles = [];
        var all = Scenes.FindAll<Transform>(includeInactive: true);
        foreach (var each in all)
        {
            var name = each.Name.Replace(Copy, "");
            Count(each.Name.EndsWith(Copy, StringComparison.Ordinal) ? copies : own);
            if (each.Get<ParticleSystem>() != null) Count(particles);

            void Count(Dictionary<string, (int Count, int Active)> list)
            {
                var (count, active) = list.GetValueOrDefault(name);
                list[name] = (count + 1, active + (each.Object.ActiveInHierarchy ? 1 : 0));
            }
        }
        Save("SceneObjects", own);
        Save("InstantiatedObjects", copies);
        Save("Particles", particles);
        Log.Info($"{all.Count} objects, {particles.Values.Sum(static entry => entry.Count)} with particles: listed in {Path.GetFullPath(folder)}");

        void Save(string name, Dictionary<string, (int Count, int Active)> list) =>
            File.WriteAllLines($"{folder}/{name}.csv", list.Select(static entry => $"{entry.Key},{entry.Value.Count},{entry.Value.Active}"));
    }
}
