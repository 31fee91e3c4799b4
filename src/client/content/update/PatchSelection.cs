namespace Trelm.Content;

/// <summary>
/// Selects the patch archives that lead from the installed revision to the newest one. Cross patches lead from one version to the next.
/// </summary>
static class PatchSelection
{
    /// <param name="version">Installed version. The selection starts with its entry in the patch list.</param>
    /// <param name="installed">Installed revision. In each version, only archives with a higher revision are selected.</param>
    /// <exception cref="InvalidDataException">The cross patches lead in a circle, or an archive's name is not a plain file
    /// name.</exception>
    public static List<VersionUpdateItem> Select(VersionUpdateInfo list, AppVersion version, AppVersion installed)
    {
        var selected = new List<VersionUpdateItem>();
        var usedNames = new HashSet<string>();
        VersionUpdateItem? previousItem = null;
        for (var item = Find(list, version); item != null; item = Find(list, item.CrossPatchInfo.Version))
        {
            var isAlreadySelected = selected.Any(earlier => earlier.Version.IsSameVersionSame(item.Version));
            if (isAlreadySelected) throw new InvalidDataException($"The bridges of the patch list lead back to {item.Version}.");
            var newestRevision = item.Version.Revision;
            var patches = item.Patches.FindAll(patch => patch.RevisionNum > installed.Revision && patch.RevisionNum <= newestRevision);
            if (previousItem != null) patches.Insert(0, previousItem.CrossPatchInfo.Patch);
            foreach (var patch in patches)
            {
                CheckName(patch.PatchName);
                var isNewName = usedNames.Add(patch.PatchName);
                patch.TmpName = isNewName ? patch.PatchName : $"{item.Version}-{patch.PatchName}";
            }
            selected.Add(new VersionUpdateItem { Version = item.Version, Patches = patches });
            if (!item.ExistCrossPatch()) break;
            previousItem = item;
        }
        return selected;
    }

    public static VersionUpdateItem? Find(VersionUpdateInfo list, AppVersion version) =>
        list.VersionUpdateItems.Find(item => item.Version.IsSameVersionSame(version));

    // Rejects special characters, because the name becomes part of a file path and of a URL.
    static void CheckName(string name)
    {
        var isFolderName = name is "" or "." or "..";
        var hasSpecialCharacter = name.AsSpan().IndexOfAny("/\\:?#%") >= 0 || name.Any(char.IsControl);
        if (isFolderName || hasSpecialCharacter) throw new InvalidDataException($"\"{name}\" is no plain file name for a patch archive.");
    }
}
