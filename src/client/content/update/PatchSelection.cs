namespace Trelm.Content;

/// <summary>Picks the archives that lead from the installed revision to the newest one, over bridges to further versions.</summary>
static class PatchSelection
{
    /// <param name="version">The installed version, which names the list's entry to begin with.</param>
    /// <param name="installed">The revision from which on archives are missing, for every version on the way.</param>
    /// <exception cref="InvalidDataException">The list leads in a circle or names an archive that is no plain file name.</exception>
    public static List<VersionUpdateItem> Select(VersionUpdateInfo list, AppVersion version, AppVersion installed)
    {
        var selected = new List<VersionUpdateItem>();
        var names = new HashSet<string>();
        VersionUpdateItem? bridge = null;
        for (var item = Find(list, version); item != null; item = Find(list, item.CrossPatchInfo.Version))
        {
            if (selected.Any(earlier => earlier.Version.IsSameVersionSame(item.Version)))
                throw new InvalidDataException($"The bridges of the patch list lead back to {item.Version}.");
            var patches = item.Patches.FindAll(patch => patch.RevisionNum > installed.Revision && patch.RevisionNum <= item.Version.Revision);
            if (bridge != null) patches.Insert(0, bridge.CrossPatchInfo.Patch);
            foreach (var patch in patches)
            {
                CheckName(patch.PatchName);
                patch.TmpName = names.Add(patch.PatchName) ? patch.PatchName : $"{item.Version}-{patch.PatchName}";
            }
            selected.Add(new VersionUpdateItem { Version = item.Version, Patches = patches });
            if (!item.ExistCrossPatch()) break;
            bridge = item;
        }
        return selected;
    }

    public static VersionUpdateItem? Find(VersionUpdateInfo list, AppVersion version) =>
        list.VersionUpdateItems.Find(item => item.Version.IsSameVersionSame(version));

    // the name becomes part of a path and of an address
    static void CheckName(string name)
    {
        if (name is "" or "." or ".." || name.AsSpan().IndexOfAny("/\\:?#%") >= 0 || name.Any(char.IsControl))
            throw new InvalidDataException($"\"{name}\" is no plain file name for a patch archive.");
    }
}
