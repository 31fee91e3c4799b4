using System.Text;
using System.Text.Json;
using System.Text.Json.Nodes;
using Trelm.Battle;

namespace Trelm.Sample.Build;

/// <summary>
/// Prepares the animated models of soldiers and vehicles, which battles draw by the thousand. For each "name.glb" this makes the texture
/// "name.png" with the poses of all clips, the material "name.mat", and "name.prefab", which refers to all of them. A list for all models
/// tells which template contains each mesh.
/// </summary>
/// <remarks>
/// Besides its parts and clips, the description of a model can name the part that turns towards the target ("turret"), and models without
/// clips that can be attached to its bones ("carries"). Each mesh has another version for each side, in the side's colours. The name of the
/// side is added to the name of such a mesh.
/// </remarks>
sealed class Figures
{
    const string Folder = "assets/trelm/hotfixresources/instancedunits", List = Folder + "/instancedmeshrecords.txt";

    /// <summary>
    /// Options for the texture with the poses. Its pixels are numbers, so neighbouring pixels must not be blended. The game also reads
    /// these numbers itself.
    /// </summary>
    static readonly JsonElement poseOptions =
        JsonDocument.Parse("""{ "Filter": "Point", "Wrap": "Clamp", "Readable": true }""").RootElement;

    /// <summary>
    /// The sides of a war, with the colour of their figures. The last entry is no side: officers have their own colour, whatever their
    /// side.
    /// </summary>
    static readonly (string Name, string Color)[] sides =
        [("Own", "#E2A93B"), ("Enemy", "#C2452D"), ("Ally", "#4C8DB0"), ("Nobody", "#D8D2BE"), ("Officer", "#F6E7B8")];

    /// <summary>A text that changes with the code that computes the poses, so that new code makes the assets again.</summary>
    static readonly string poseCodeVersion = typeof(AnimationDataSet).Module.ModuleVersionId.ToString();

    readonly SourceFile model;

    /// <summary>Path of the model without extension.</summary>
    readonly string path;

    /// <summary>Name of the part that turns towards the target, or an empty text.</summary>
    readonly string turret;

    /// <summary>Paths of the models that can be attached to the bones.</summary>
    readonly string[] carries;

    /// <summary>The names of the meshes, and the poses of all clips.</summary>
    readonly Lazy<(string[] Meshes, AnimationDataSet Data)> baked;

    Figures(SourceFile model, JsonElement text)
    {
        this.model = model;
        path = model.Path[..^".glb".Length];
        turret = text.TryGetProperty("turret", out var part) ? part.GetString()! : "";
        carries = text.TryGetProperty("carries", out var carried) ? [.. carried.EnumerateArray().Select(path => path.GetString()!)] : [];
        baked = new(Bake);
    }

    /// <summary>Returns the given assets, and after them those that are made for the animated models.</summary>
    public static IEnumerable<SourceFile> AddAnimations(IEnumerable<SourceFile> files)
    {
        var figures = new List<Figures>();
        foreach (var file in files)
        {
            yield return file;
            if (file.Folder != Folder || !file.Origin.EndsWith(".model", StringComparison.OrdinalIgnoreCase)) continue;
            var text = SourceFile.WithFileInErrors(
                file.Origin, static origin => SourceFile.OpenJson(File.ReadAllBytes(origin)).Json);
            // A model without clips has no animations.
            if (text.TryGetProperty("clips", out _)) figures.Add(new(file, text));
        }
        if (figures.Count == 0) yield break;
        foreach (var made in figures.SelectMany(figure => figure.Assets())) yield return made;
        // Add the file from which the client learns which template contains each mesh.
        var listOrigin = Path.GetDirectoryName(figures[0].model.Origin) + "/InstancedMeshRecords.txt";
        // An asset is built again when its stamp has changed. The list depends on all models, so its stamp contains theirs.
        var listStamp = string.Join(' ', figures.Select(figure => figure.model.Stamp + poseCodeVersion));
        yield return new(List, listOrigin, listStamp,
            () => Encoding.UTF8.GetBytes(string.Concat(figures.SelectMany(figure => figure.ListMeshes()))));
    }

    /// <summary>
    /// Returns the lines for this model in the list of all meshes: the name of each mesh, followed by the path of its template.
    /// </summary>
    IEnumerable<string> ListMeshes() => baked.Value.Meshes.SelectMany(InAllColours).Select(part => $"{part.Name}\n{path}.prefab\n");

    /// <summary>
    /// Returns the texture with the poses, the template, and the materials: one in the colour of each side of the war, and one whose colour
    /// the game sets.
    /// </summary>
    IEnumerable<SourceFile> Assets()
    {
        var stamp = model.Stamp + poseCodeVersion;
        var name = Path.GetFileName(path);
        yield return new(path + ".png", model.Origin, stamp, () => baked.Value.Data.animationTexture!.EncodePng())
        {
            ImporterOptions = poseOptions,
            // Compute the poses on the main thread before the assets are built on others, because this uses engine objects.
            Prepare = () => _ = baked.Value,
        };
        var materials = sides.Prepend((Name: "", Color: ""));
        foreach (var (side, color) in materials)
        {
            // The materials refer to a shader in another bundle. "StandsAlone: false" tells the build to find this bundle.
            yield return new($"{path}{side.ToLowerInvariant()}.mat", model.Origin, stamp, () =>
            {
                var material = new JsonObject
                {
                    ["shader"] = "./original/shaders/figure.shader",
                    // With this keyword, the shader turns the turret.
                    ["keywords"] = turret == "" ? [] : new JsonArray(UnitShader.DoRotateBones),
                };
                if (color != "") material["_Side"] = color;
                return JsonSerializer.SerializeToUtf8Bytes(material);
            }, StandsAlone: false);
        }
        yield return new(path + ".prefab", model.Origin, stamp, () => JsonSerializer.SerializeToUtf8Bytes(Template(name)));
    }

    /// <summary>
    /// Computes the poses of all clips, and returns them with the names of the model's meshes. This uses engine objects, so it has to run
    /// on the main thread.
    /// </summary>
    (string[], AnimationDataSet) Bake()
    {
        // Load the model as the game would, and let the component of the game's battles compute the poses.
        var createModel = new ModelImporter().Read(new(model.Entry, model.Read()));
        var template = (GameObject)createModel()!;
        var data = GameObject.Template(model.Name).Add<AnimationDataSet>();
        data.m_referenceModel = template;
        data.m_animationClips = [.. template.Get<Animation>()?.Clips ?? []];
        data.mainWeaponBoneName = turret;
        data.CookAnimationData();
        var renderers = template.GetAllBelow<SkinnedMeshRenderer>(includeInactive: true);
        return ([.. renderers.Select(renderer => NameOf(renderer.Mesh!))], data);
    }

    /// <summary>Returns the name of a mesh. If a model has only one mesh, the mesh is named after the model.</summary>
    string NameOf(Mesh mesh) => mesh.Name == ModelText.UsualMesh ? model.Name : mesh.Name;

    /// <summary>
    /// Returns the versions of a mesh, which differ only in their colour: one in the colour of each side of the war, and one whose colour
    /// the game sets.
    /// </summary>
    static IEnumerable<(string Name, string Mesh, string Side)> InAllColours(string mesh) =>
        sides.Select(side => side.Name).Prepend("").Select(side => (mesh + side, mesh, side));

    /// <summary>Returns the template with the animation data, and with all meshes in the colours of all sides.</summary>
    JsonObject Template(string name)
    {
        var (meshes, data) = baked.Value;
        var turretPosition = data.mainWeaponBindPos;
        var turretRotation = data.mainWeaponBindRot;
        return new()
        {
            ["AnimationDataSet"] = new JsonObject
            {
                ["mainWeaponBoneName"] = data.mainWeaponBoneName,
                ["turretBoneIdx"] = data.turretBoneIdx,
                ["mainWeaponBindPos"] = Numbers(turretPosition.X, turretPosition.Y, turretPosition.Z),
                ["mainWeaponBindRot"] = Numbers(turretRotation.X, turretRotation.Y, turretRotation.Z, turretRotation.W),
                ["m_animationData"] = new JsonArray([.. data.m_animationData.Select(clip => new JsonObject
                {
                    ["m_name"] = clip.m_name,
                    ["m_frames"] = new JsonArray(
                        [.. clip.m_frames.Select(frame => Numbers(frame.m_animationTextureCoords.X, frame.m_animationTextureCoords.Y))]),
                })]),
                ["m_animationTexture"] = $"./{name}.png",
                ["m_dictBones"] = Dictionary(data.m_dictBones!),
                ["m_dictParentBones"] = Dictionary(data.m_dictParentBones!),
                ["m_isOffSpringOfMainWeapon"] = Numbers([.. data.m_isOffSpringOfMainWeapon]),
                ["m_bindPoses"] = new JsonArray([.. data.m_bindPoses.Select(Columns)]),
                ["m_invBindPoses"] = new JsonArray([.. data.m_invBindPoses.Select(Columns)]),
            },
            // Each mesh becomes several components: one in the colour of each side of the war, and one whose colour the game sets.
            ["InstancedSkinnedMesh"] = new JsonArray([.. meshes.SelectMany(InAllColours).Select(part => new JsonObject
            {
                ["m_name"] = part.Name,
                ["m_material"] = $"./{name}{part.Side.ToLowerInvariant()}.mat",
                // If a model has only one mesh, this has the usual name "Body" in the glTF file. In the game, it has the name of the model,
                // such as "Truck".
                ["m_renderMesh"] = $"./{name}.glb#{(part.Mesh == model.Name ? ModelText.UsualMesh : part.Mesh)}",
                // "." stands for the object of this template, which has the component with the animation data.
                ["m_animationDataSet"] = ".",
                // The file at this path contains both the mesh and the material. The client takes the one that the field needs.
                ["m_attachments"] = new JsonArray([.. carries.Select(path => new JsonObject { ["m_mesh"] = path, ["m_material"] = path })]),
            })]),
        };
    }

    /// <summary>Returns a dictionary in the form in which templates contain it.</summary>
    static JsonObject Dictionary(AnimationDataSet.DictionaryStrInt numbers) => new()
    {
        ["_keys"] = new JsonArray([.. numbers.Keys.Select(key => (JsonNode)key)]),
        ["_values"] = new JsonArray([.. numbers.Values.Select(value => (JsonNode)value)]),
    };

    /// <summary>Returns the four columns of a matrix.</summary>
    static JsonArray Columns(Matrix matrix)
    {
        var columns = Enumerable.Range(0, 4).Select(index => matrix.GetColumn(index));
        return new([.. columns.Select(column => Numbers(column.X, column.Y, column.Z, column.W))]);
    }

    static JsonArray Numbers(params ReadOnlySpan<float> values)
    {
        var numbers = new JsonArray();
        foreach (var value in values) numbers.Add(value);
        return numbers;
    }
}
