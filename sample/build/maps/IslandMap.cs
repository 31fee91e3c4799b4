using System.Numerics;
using System.Text.Json;
using System.Text.Json.Nodes;
using Trelm.Map;
using Trelm.MapGen;

namespace Trelm.Sample.Build;

/// <summary>
/// Makes a map from an <see cref="IslandPlan"/>. "isle.island" becomes the asset "isle.asset", the picture "isle.png", from which shaders
/// draw the ground, and files with all nodes and villages. The members of "map" in the source are copied to the asset.
/// </summary>
sealed class IslandMap
{
    readonly IslandPlan plan;
    readonly Lazy<Island> island;
    readonly Lazy<Task<byte[]>> picture;
    readonly Lazy<Files> files;

    /// <summary>For each kind of decoration, the numbers of its templates in the catalogue.</summary>
    readonly Dictionary<string, int[]> things = [];

    /// <summary>The templates of all decorations on the map. They are numbered from 1.</summary>
    readonly JsonArray catalogue = [];

    /// <summary>Prepares the map. Its land, picture and files are only made when they are needed.</summary>
    /// <param name="source">The source file.</param>
    /// <param name="plan">The plan in this file.</param>
    /// <param name="templates">For each kind of decoration, the paths of its templates.</param>
    IslandMap(SourceFile source, IslandPlan plan, JsonElement templates)
    {
        this.plan = plan;
        foreach (var kind in templates.EnumerateObject())
        {
            var radius = RadiusOf(kind.Name);
            things[kind.Name] = [.. kind.Value.EnumerateArray().Select(path =>
            {
                var assetPath = path.GetString()!.Replace("./", source.Folder + "/");
                catalogue.Add(new JsonObject { ["ID"] = catalogue.Count + 1, ["assetPath"] = assetPath, ["radius"] = radius });
                return catalogue.Count;
            })];
        }
        island = new(() => new Island(plan));
        picture = new(() => Task.Run(() => IslandPicture.Paint(island.Value)));
        files = new(MakeFiles);
    }

    /// <summary>Returns the radius of a kind of decoration, in world units.</summary>
    static float RadiusOf(string kind) => kind switch
    {
        "mountains" => 30f,
        "rails" => 35f,
        "fields" or "bridges" => 16f,
        "pines" or "leaves" or "trees" => 2.5f,
        "tufts" => 1f,
        _ => 20f,
    };

    /// <summary>
    /// Returns the assets that are made from a source file: the map, its picture, the manifest with the villages and roads, the file for
    /// the game server, and a file with the nodes of each tile. A map with villages also has a picture that shows how rich they are.
    /// </summary>
    public static IEnumerable<SourceFile> AssetsOf(SourceFile source)
    {
        var text = SourceFile.OpenJson(source.Make());
        var plan = text.Read<IslandPlan>(text.Json.GetProperty("island"))!;
        var map = new IslandMap(source, plan, text.Json.GetProperty("things"));
        var path = Path.ChangeExtension(source.Path, null);

        // Only the asset of the map refers to assets in other bundles. All other files stand alone.
        yield return source with { Path = path + ".asset", Make = () => map.Asset(path, text.Json.GetProperty("map")) };
        yield return source with
        {
            Path = path + ".png",
            Make = () => map.picture.Value.GetAwaiter().GetResult(),
            StandsAlone = true,
            ImporterOptions = JsonDocument.Parse("""{ "Wrap": "Clamp", "Mips": true }""").RootElement,
        };
        SectorLoader.GetSectorPaths(MapInfo.GetFolderPath(path + ".asset"), out var manifest, out var sectors);
        // Make the map's files on the main thread, because they use the engine's random numbers.
        var file = source with { StandsAlone = true, Prepare = () => _ = map.files.Value };
        if (plan.villages > 0)
        {
            var levelOptions = JsonDocument.Parse("""{ "Filter": "Point", "Wrap": "Clamp" }""").RootElement;
            yield return file with { Path = path + ".levels.png", Make = () => map.files.Value.Prosperity, ImporterOptions = levelOptions };
        }
        yield return file with { Path = manifest.ToLowerInvariant(), Make = () => map.files.Value.Manifest };
        var folder = Path.GetDirectoryName(manifest)!.Replace('\\', '/').ToLowerInvariant();
        yield return file with { Path = folder + "/ground.bytes", Make = () => map.files.Value.Ground };
        for (var i = 0; i < TileCount(plan.width, plan.tile) * TileCount(plan.height, plan.tile); i++)
        {
            var sector = i;
            var sectorPath = $"{sectors}/{SectorLoader.SECTOR_NAME_PREFIX}{i}{SectorLoader.RAW_DATA_EXT}".ToLowerInvariant();
            yield return file with { Path = sectorPath, Make = () => map.files.Value.Sectors[sector] };
        }
    }

    /// <summary>Returns the number of tiles along one side of the map.</summary>
    static int TileCount(int nodes, int tile) => (nodes + tile - 1) / tile;

    /// <summary>Makes the asset of the map, which refers to the other files.</summary>
    /// <param name="path">Path of the asset without extension.</param>
    /// <param name="sourceMembers">The object "map" in the source file. Its members are added and replace those with the same name.</param>
    byte[] Asset(string path, JsonElement sourceMembers)
    {
        var asset = new JsonObject
        {
            ["type"] = nameof(MapInfo),
            ["mapAssetPath"] = path + ".asset",
            ["nodePerMap"] = new JsonArray(plan.width, plan.height),
            ["thumbDMap"] = $"./{Path.GetFileName(path)}.png",
            ["foregroundInfo"] = new JsonObject { ["m_values"] = catalogue.DeepClone() },
        };
        if (plan.trenches.Length > 0) asset["trenchLines"] = new JsonArray([.. plan.trenches.Select(Trench)]);
        if (plan.villages > 0)
        {
            asset["prosperityLevelMap"] = $"./{Path.GetFileName(path)}.levels.png";
            asset["prosperityLevels"] = IslandMarks.Levels;
        }
        foreach (var member in sourceMembers.EnumerateObject()) asset[member.Name] = JsonNode.Parse(member.Value.GetRawText());
        return JsonSerializer.SerializeToUtf8Bytes(asset);
    }

    /// <summary>Returns a line of trenches in the format of the client.</summary>
    static JsonObject Trench(Vector2[] drawn)
    {
        var line = new MapLines();
        // The client expects lines in units of a node's outer radius, which is the inner radius divided by half the square root of 3.
        foreach (var point in drawn) line.AddPoint(point * Hexagon.Sqrt3h / Island.InnerRadius, Line.AtEnd);
        return Line.ToJson(line);
    }

    /// <summary>Makes the files with all nodes and villages, in the way in which the client's map editor would make them.</summary>
    Files MakeFiles()
    {
        var land = island.Value;
        // The picture and the roads take long. Make them on other threads, which is possible because they don't use the engine's random
        // numbers. The task for the picture begins when its value is read for the first time.
        _ = picture.Value;
        var roadTask = Task.Run(() => new IslandRoads(land));
        var coast = FindCoast(land);
        var loneTrees = ScatterTrees(land);
        var roads = roadTask.GetAwaiter().GetResult();
        var map = new MapInfo();
        RandomSource.Seed((int)plan.seed);
        map.Create(plan.width, plan.height, nodesPerTileX: plan.tile, nodesPerTileY: plan.tile, tilesPerSectorX: 1, tilesPerSectorY: 1);
        map.LoadAll(editor: true);
        // The client can renumber the decorations that a map uses. Here, each keeps its number.
        for (var id = 1; id <= catalogue.Count; id++) map.foregroundIDToRuntimeID[id] = id;
        var nodes = Decorate(land, roads, coast, loneTrees);
        for (var i = 0; i < nodes.Length; i++) map.mapDataEditor!.SetNode(i, nodes[i], markDirty: true);
        if (land.Villages.Count > 0) map.mapDataEditor!.AddComponent(roads.Areas);
        var made = new Files { Ground = WriteGround(land, roads) };
        map.mapDataEditor!.ExportRuntime(made);
        // Ask the plan and not the land for villages: the asset refers to this picture even if there was no room for any village.
        if (plan.villages > 0) made.Prosperity = IslandMarks.PaintProsperity(land, roads.Areas);
        map.Dispose();
        return made;
    }

    /// <summary>
    /// Makes a file for the sample's game server, with the size of the map, the kind of ground on each node, and the node and level of each
    /// village.
    /// </summary>
    static byte[] WriteGround(Island land, IslandRoads roads)
    {
        // The numbers for the kinds of ground. Armies cannot enter closed nodes.
        const byte closed = 0, open = 1, wood = 2, road = 3;
        using var bytes = new MemoryStream();
        var writer = new BinaryWriter(bytes);
        writer.Write(land.Grid.MapWidth);
        writer.Write(land.Grid.MapHeight);
        for (var i = 0; i < land.Grid.Count; i++) writer.Write(KindOf(i));
        writer.Write(land.Villages.Count);
        foreach (var village in land.Villages)
        {
            writer.Write(village.Node);
            writer.Write(village.Level);
        }
        return bytes.ToArray();

        byte KindOf(int node)
        {
            if (roads.Nodes.Contains(node)) return road;
            if (!land.Land[node] || land.High[node] || land.River[node]) return closed;
            return land.Wood[node] ? wood : open;
        }
    }

    /// <summary>Makes the nodes of the map, with mountains, villages, bridges, fields, trees and grass.</summary>
    /// <param name="land">The land.</param>
    /// <param name="roads">The roads, which stay free.</param>
    /// <param name="coast">A map on which the coastline is marked.</param>
    /// <param name="loneTrees">The nodes of single trees.</param>
    MapNodeEditor[] Decorate(Island land, IslandRoads roads, SectorManagerEditor coast, HashSet<int> loneTrees)
    {
        var nodes = new MapNodeEditor[land.Grid.Count];
        for (var i = 0; i < nodes.Length; i++) nodes[i] = Ground(land, i, coast.GetNode(i));
        // Each look of a mountain has one template for each size. The list contains all sizes of the first look, then those of the next.
        foreach (var peak in land.Peaks)
            Put(peak.Node, "mountains", peak.Look * Island.PeakSizes.Length + peak.Size, peak.Turn, isLarge: true);
        // Villages of each level have two different looks. The templates for levels 1 to 3 of the first look come first.
        foreach (var village in land.Villages)
            Put(village.Node, "villages", look: village.Level - 1 + village.Node % 2 * 3, turn: 0, isLarge: true);
        foreach (var village in land.Villages) Put(village.Node, "squares", look: 0, turn: 0, isLarge: true);
        foreach (var (node, side, isBetween) in roads.Bridges) Put(node, "bridges", look: isBetween ? 1 : 0, turn: side, isLarge: false);
        foreach (var thing in plan.things)
            Put(land.Grid.GetNodeIndex(thing.at.X, thing.at.Y), thing.kind, look: 0, thing.turn, isLarge: true);
        PlantFields(land, roads, Put);
        // The plants have a random sequence of their own, which is independent of the land.
        var random = new Random((int)plan.seed + 2);
        for (var i = 0; i < nodes.Length; i++)
        {
            var place = land.Grid.GetNodePosition(i);
            // This number decides whether grass grows here, and also chooses the model of the decoration.
            var chance = random.Next(100);
            var turn = random.Next(6);
            if (!land.Land[i] || roads.Nodes.Contains(i)) continue;
            var isDecorated = nodes[i].GetNodeComponent<ForegroundComponent>(create: false) is not null;
            if (isDecorated) continue;
            if (land.Wood[i])
            {
                // The noise makes large groups of deciduous trees and of conifers.
                Put(i, Noise.At(place, scale: 0.02f, seed: 90) > 0.55f ? "leaves" : "pines", look: chance, turn, isLarge: false);
                continue;
            }
            if (!land.IsFree(place, 3f) || land.High[i] || land.Built[i] || land.River[i] || land.IsNearCoast(place, 8f)) continue;
            if (loneTrees.Contains(i)) Put(i, "trees", look: chance, turn, isLarge: false);
            else if (chance < 45) Put(i, "tufts", look: chance, turn, isLarge: false);
        }
        return nodes;

        // Adds a decoration to a node, if the source file has templates for its kind. The look chooses one of these templates, and the turn
        // is in steps of 60 degrees. Large decorations cover more than their node.
        void Put(int node, string kind, int look, int turn, bool isLarge)
        {
            if (!things.TryGetValue(kind, out var ids)) return;
            var decorations = nodes[node].GetNodeComponent<ForegroundComponent>(create: true)!;
            decorations.AddForeground(ids[look % ids.Length], turn, allowDuplicated: false);
            if (isLarge) nodes[node].isForegroundLarge = true;
        }
    }

    /// <summary>
    /// Returns a map on which the coastline is marked. This map has only one sector, because the generator would end a coastline at the
    /// border of a sector.
    /// </summary>
    static SectorManagerEditor FindCoast(Island land)
    {
        var map = new MapInfo();
        var (width, height) = (land.plan.width, land.plan.height);
        map.Create(width, height, nodesPerTileX: width, nodesPerTileY: height, tilesPerSectorX: 1, tilesPerSectorY: 1);
        map.LoadAll(editor: true);
        for (var i = 0; i < land.Grid.Count; i++) map.mapDataEditor!.SetNode(i, new() { isOcean = !land.Land[i] }, markDirty: false);
        using CoastlineGenerator generator = new();
        generator.GenerateCoastline(map.mapDataEditor!, level: 0);
        return map.mapDataEditor!;
    }

    /// <summary>Returns the nodes of single trees, which are spread evenly over the map.</summary>
    static HashSet<int> ScatterTrees(Island land)
    {
        // Each tree stands in the centre of a circle. Pushing the circles apart spreads them. A circle has at least this radius, and at
        // random up to 80% more.
        const float radius = 9f;
        CirclePackingCells packing = new(CirclePackingCells.RandomMethod.Normal);
        // The cells must be at least as wide as the largest circle. Its radius is 1.8 times the least radius, so its diameter is 3.6 times
        // the least radius.
        packing.InitCell(land.Grid.MapOrigin, land.Grid.MapSize, radius, tile: 4f * radius);
        // With this density, the squares around the smallest possible circles would cover half of the map.
        packing.GenerateRandom(gapRange: new(0f, 0.8f), density: 0.5f, (int)land.plan.seed);
        packing.Process();
        packing.AlignCircle(land.Grid);
        // Circles that were removed or pushed out of the map are in no cell.
        var placed = packing.circles.Where(static circle => circle.cellIndex >= 0);
        return [.. placed.Select(circle => land.Grid.GetNodeIndex(circle.center.X, circle.center.Y))];
    }

    /// <summary>Makes a node without decorations.</summary>
    /// <param name="land">The land.</param>
    /// <param name="node">Index of the node.</param>
    /// <param name="coastNode">The same node on the map from <see cref="FindCoast"/>, which only contains the coastline.</param>
    static MapNodeEditor Ground(Island land, int node, in MapNodeEditor coastNode)
    {
        var ground = new MapNodeEditor { isOcean = !land.Land[node], isObstructed = land.High[node] || land.River[node] };
        ground.terrainType = land.High[node] ? TerrainType.Mountain : land.Wood[node] ? TerrainType.Forest : TerrainType.None;
        // The generator and the game use different names: what the generator calls "near ocean" (the beach) is "coastline" in the game, and
        // what the generator calls "coastline" (the water before the beach) is "shallow".
        ground.isCoastline = coastNode.isNearOcean;
        ground.isShallow = coastNode.isCoastline;
        return ground;
    }

    /// <summary>Puts fields around the houses of the villages, but not on roads. Neighbouring fields often have the same crop.</summary>
    static void PlantFields(Island land, IslandRoads roads, PutDecoration put)
    {
        var taken = new HashSet<int>();
        foreach (var village in land.Villages)
        {
            // The fields lie in a ring around the houses.
            float innerRadius = 10.5f + village.Level, outerRadius = 18f + village.Level * 2.5f;
            foreach (var node in land.NodesAround(village.Node, outerRadius))
            {
                var place = land.Grid.GetNodePosition(node);
                var isInVillage = (place - village.Place).Length() < innerRadius;
                if (isInVillage || !land.Land[node] || land.Wood[node] || land.High[node]) continue;
                if (land.ToRiver(place) < 7f || land.IsNearCoast(place, 12f) || roads.Nodes.Contains(node)) continue;
                // Leave some nodes free by noise, and skip those that have a field already, because they are near two villages.
                if (Noise.At(place, scale: 0.1f, seed: 70) < 0.4f || !taken.Add(node)) continue;
                // The noise changes slowly from field to field. It is divided into nine steps, in which the three crops alternate.
                var crop = (int)(Noise.At(place, scale: 0.09f, seed: 75) * 9f) % 3;
                // Fields with different crops also have different directions.
                put(node, "fields", look: crop, turn: crop, isLarge: false);
            }
        }
    }

    /// <summary>Adds a decoration to a node, as <see cref="Decorate"/> explains.</summary>
    delegate void PutDecoration(int node, string kind, int look, int turn, bool isLarge);

    /// <summary>
    /// The files of the map. The client's code for writing a map keeps them in memory here, instead of writing them to a folder.
    /// </summary>
    sealed class Files : SectorLoader
    {
        public readonly Dictionary<int, byte[]> Sectors = [];
        public byte[] Manifest = [], Ground = [], Prosperity = [];

        public override void CreateFolders() { }

        public override bool SaveSector(int idx, byte[] data, int size, bool checkMd5)
        {
            Sectors[idx] = data[..size];
            return true;
        }

        public override bool SaveManifest(byte[]? data, int size, bool checkMd5)
        {
            Manifest = data![..size];
            return true;
        }
    }
}
