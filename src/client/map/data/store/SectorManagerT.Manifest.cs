using Trelm.Foundation;

namespace Trelm.Map;

// Reading and writing of the manifest, which holds the format versions, sizes, random seed and components of a map.
public abstract partial class SectorManagerT<T>
{
    /// <summary>Writes the manifest in the current export format.</summary>
    /// <param name="files">
    /// Where to write the manifest: to the map's own files or to those of an export. If it is null, nothing is written.
    /// </param>
    public void SaveManifest(SectorLoader? files)
    {
        var data = SerializeManifest();
        byte[]? packed = null;
        var size = MiscUtil.Compress(data, 0, data.Length, ref packed, hasHeader: true);

        // When the map editor saves its own files, Save() reports whether any of them has changed. Exports do not report this, so they need
        // no comparison with the old file.
        var needsComparison = setting.type == ExportSetting.ExportType.Editor;
        isDirty |= files?.SaveManifest(packed, size, checkMd5: needsComparison) ?? false;
    }

    /// <summary>Returns the uncompressed manifest in the current export format.</summary>
    byte[] SerializeManifest()
    {
        using var stream = new MemoryStream();
        using var writer = new BinaryWriter(stream);
        // The server only needs the version and the sizes.
        if (setting.type == ExportSetting.ExportType.Server)
        {
            writer.Write(mapInfo?.dataVersion ?? 0);
            writer.Write(config.nodesPerMapX);
            writer.Write(config.nodesPerMapY);
            writer.Write(config.nodesPerSectorX);
            writer.Write(config.nodesPerSectorY);
            return stream.ToArray();
        }
        var newest = new TerrainVersion(setting.type);
        newest.Save(writer);
        config.Save(writer);
        writer.Write(randomSeed);
        // Save only components with contents, and only the first one of each type.
        components.RemoveInvalid();
        components.RemoveDuplicated();
        writer.Write(components.Count);
        components.Save(writer, newest.manifestVersion);
        return stream.ToArray();
    }

    /// <summary>Loads the manifest from its file. Throws an exception with the name of the file if it is damaged.</summary>
    void LoadManifest()
    {
        try
        {
            if (loader?.LoadManifest() is { } packed) DeserializeManifest(Unpack(packed));
        }
        catch (Exception exception)
        {
            throw new InvalidDataException($"The map's manifest {loader!.manifestFileName} is damaged: {exception.Message}", exception);
        }
        finally
        {
            // Loading a map is also an occasion to empty the lists that all mesh builders share. They still contain the last mesh.
            MiscUtil.TruncateMeshCache();
        }
    }

    /// <summary>Reads the format versions, the sizes, the random seed and the components from an unpacked manifest.</summary>
    void DeserializeManifest(BinaryReader reader)
    {
        version.Load(reader, setting.type);
        config.Load(reader);
        randomSeed = reader.ReadUInt32();
        components.Clear();
        for (var remainingCount = reader.ReadInt32(); remainingCount > 0; remainingCount--)
        {
            var component = SectorManagerComponent.LoadAndCreateComponent(reader, version.manifestVersion, this);
            if (component is null)
            {
                // Components have no stored length. After an unknown one, the start of the next one cannot be found, so stop reading.
                DebugUtil.LogE(
                    $"The map's manifest {loader!.manifestFileName} has a component of an unknown type. "
                    + $"The last {remainingCount} components are ignored.");
                break;
            }
            components.Append(component);
        }
    }
}
