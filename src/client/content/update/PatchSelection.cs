namespace Trelm.Content;

/// <summary>
/// Selects the patch archives that an update has to download. Usual patches lead from one revision of a version to the next one. A cross
/// patch leads from the newest revision of a version to the next version.
/// </summary>
static class PatchSelection
{
    /// <summary>Returns the archives that lead from the installed revision to the newest one, for each version on the way.</summary>
    /// <param name="version">Installed version. The selection starts with its entry in the patch list.</param>
    /// <param name="installedRevision">
    /// Only archives with a higher revision are needed. This is also true for the later versions, because they continue the numbering.
    /// </param>
    /// <exception cref="InvalidDataException">
    /// The patch to the next version leads back to an earlier one, or an archive's name is not a plain file name.
    /// </exception>
    public static List<VersionUpdateItem> Select(VersionUpdateInfo list, AppVersion version, int installedRevision)
    {
        var selected = new List<VersionUpdateItem>();
        var usedNames = new HashSet<string>();
        VersionUpdateItem? previousItem = null;
        for (var item = Find(list, version); item != null; item = Find(list, item.CrossPatchInfo.Version))
        {
            // IsSameVersionSame ignores the revision.
            var isAlreadySelected = selected.Any(earlier => earlier.Version.IsSameVersionSame(item.Version));
            if (isAlreadySelected)
                throw new InvalidDataException($"The cross patches of the patch list lead back to the version {item.Version}.");
            var newestRevision = item.Version.Revision;
            var patches = item.Patches.FindAll(patch => patch.RevisionNum > installedRevision && patch.RevisionNum <= newestRevision);
            // The cross patch of the previous version leads to this version, so it comes first.
            if (previousItem != null) patches.Insert(0, previousItem.CrossPatchInfo.Patch);
            // Archives of different versions can have the same name. Store them under different ones.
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

    /// <summary>Returns the entry of a version in the patch list, or null if there is none.</summary>
    public static VersionUpdateItem? Find(VersionUpdateInfo list, AppVersion version) =>
        list.VersionUpdateItems.Find(item => item.Version.IsSameVersionSame(version));

    // The name becomes part of a file path and of an address, so it must not contain characters that have a meaning there.
    static void CheckName(string name)
    {
        var isFolderName = name is "" or "." or "..";
        var hasSpecialCharacter = name.AsSpan().IndexOfAny("/\\:?#%") >= 0 || name.Any(char.IsControl);
        if (isFolderName || hasSpecialCharacter)
            throw new InvalidDataException($"The patch list names the archive \"{name}\", which is not a plain file name.");
    }
}
