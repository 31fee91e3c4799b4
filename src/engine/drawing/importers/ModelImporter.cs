using SharpGLTF.Schema2;
using SharpGLTF.Validation;
using GltfMaterial = SharpGLTF.Schema2.Material;
using GltfMesh = SharpGLTF.Schema2.Mesh;

namespace Trelm.Engine;

/// <summary>
/// Reads glTF binary files. The result is a template of the whole model. Its meshes, materials and pictures can also be used as separate
/// assets.
/// </summary>
sealed class ModelImporter : IImporter
{
    /// <summary>
    /// Readers for the content that this class leaves out, such as animations: one object of each class that implements
    /// <see cref="IModelPart"/>.
    /// </summary>
    static readonly IModelPart[] otherReaders =
        [.. TypeNames.Implementing(typeof(IModelPart)).Select(type => (IModelPart)Activator.CreateInstance(type)!)];

    public string Kind => "model";
    public IReadOnlyList<string> Extensions => [".glb"];

    /// <summary>
    /// Parses the model and decodes its pictures, which can take long and runs on any thread. Returns the function that makes the assets on
    /// the main thread.
    /// </summary>
    public Func<EngineObject?> Read(AssetFile file)
    {
        ModelRoot model;
        try { model = ModelRoot.ParseGLB(file.Bytes, new ReadSettings { Validation = ValidationMode.Strict }); }
        catch (Exception exception) { throw new InvalidDataException($"it is not a valid glTF binary file: {exception.Message}"); }
        var meshes = model.LogicalMeshes.Select(mesh => new ModelMesh(mesh)).ToArray();
        var pictures = model.LogicalImages.Select(ReadPicture).ToArray();
        file.Size += pictures.Sum(picture => picture.Pixels.Length);
        return () => new Maker(file, model, meshes, pictures).Make();
    }

    /// <summary>Returns the name of the object that is created for a node.</summary>
    internal static string NameOf(Node node) => node.Name ?? $"node {node.LogicalIndex}";

    static PictureFile.Picture ReadPicture(Image image) =>
        PictureFile.Read(image.Content.Content.Span) ?? throw new InvalidDataException($"its picture {image.LogicalIndex} is damaged");

    /// <summary>Creates the assets of one file, on the main thread.</summary>
    sealed class Maker(AssetFile file, ModelRoot model, ModelMesh[] readMeshes, PictureFile.Picture[] pictures)
    {
        readonly Dictionary<Node, GameObject> objects = [];
        Mesh[] meshes = [];
        Texture2D[] textures = [];
        Material[] materials = [];

        /// <summary>The material for meshes without one. It is created when the first such mesh is found.</summary>
        Material? defaultMaterial;

        /// <summary>Creates all assets of the file and returns the template of the model.</summary>
        public GameObject Make()
        {
            textures = [.. pictures.Select((picture, index) => AddPart(MakeTexture(picture), model.LogicalImages[index].Name))];
            materials = [.. model.LogicalMaterials.Select(material => AddPart(MakeMaterial(material), material.Name))];
            meshes = [.. readMeshes.Select((mesh, index) => AddPart(mesh.Make(), model.LogicalMeshes[index].Name))];

            var root = GameObject.Template(file.Name);
            var scene = model.DefaultScene ?? model.LogicalScenes[0];
            foreach (var node in scene.VisualChildren) AddNode(node, root);
            // Add the meshes after all objects, because the bones of a mesh can be anywhere in the tree.
            foreach (var (node, target) in objects) AddMesh(node, target);
            // Let the other readers add their content, such as the animations.
            foreach (var reader in otherReaders) reader.Add(model, root, file);
            return root;
        }

        /// <summary>Names an asset and adds it to those that the file contains.</summary>
        T AddPart<T>(T part, string? name) where T : EngineObject
        {
            part.Name = name ?? "";
            file.AddPart(part);
            return part;
        }

        static Texture2D MakeTexture(PictureFile.Picture picture)
        {
            var texture = new Texture2D(picture, mips: true) { Filter = TextureFilter.Trilinear };
            texture.Apply(dropCopy: true);
            return texture;
        }

        Material MakeMaterial(GltfMaterial source)
        {
            var material = new Material(Shader.Find(source.Unlit ? "Unlit/Texture" : "Lit"));
            if (source.FindChannel("BaseColor") is not { } color) return material;
            material.Color = color.Color;
            if (color.Texture?.PrimaryImage is { } image) material.MainTexture = textures[image.LogicalIndex];
            return material;
        }

        /// <summary>Creates an object for a node and for all nodes below it.</summary>
        void AddNode(Node node, GameObject parent)
        {
            var target = GameObject.Template(NameOf(node));
            target.Transform.SetParent(parent.Transform, keepWorld: false);
            var place = node.LocalTransform.GetDecomposed();
            target.Transform.LocalPosition = Mirror.Point(place.Translation);
            target.Transform.LocalRotation = Mirror.Rotation(place.Rotation);
            target.Transform.LocalScale = place.Scale;
            objects.Add(node, target);
            foreach (var child in node.VisualChildren) AddNode(child, target);
        }

        /// <summary>Adds a renderer for the mesh of a node, if the node has one.</summary>
        void AddMesh(Node node, GameObject target)
        {
            if (node.Mesh is null) return;
            var mesh = meshes[node.Mesh.LogicalIndex];
            Renderer renderer;
            if (node.Skin is { } skin)
            {
                mesh.BindPoses = [.. skin.InverseBindMatrices.Select(Mirror.Matrix)];
                renderer = target.Add<SkinnedMeshRenderer>(skinned =>
                {
                    skinned.Mesh = mesh;
                    skinned.Bones = [.. skin.Joints.Select(joint => objects[joint].Transform)];
                });
            }
            else renderer = target.Add<MeshRenderer>(rigid => rigid.Mesh = mesh);
            renderer.SharedMaterials = [.. node.Mesh.Primitives.Select(FindMaterial)];
        }

        Material FindMaterial(MeshPrimitive primitive)
        {
            if (primitive.Material is { } material) return materials[material.LogicalIndex];
            return defaultMaterial ??= AddPart(new Material(Shader.Find("Lit")), "Plain");
        }
    }

    /// <summary>Converts from the right-handed space of glTF files to the engine's left-handed space by changing the sign of x.</summary>
    internal static class Mirror
    {
        public static Vector3 Point(Vector3 value) => new(-value.X, value.Y, value.Z);
        public static Quaternion Rotation(Quaternion value) => new(value.X, -value.Y, -value.Z, value.W);

        /// <summary>
        /// Converts a matrix. The rows of a .NET matrix are the columns of the engine's matrix. Changing the sign of x before and after the
        /// transformation changes the sign of all values that lead from x to another axis or from there to x.
        /// </summary>
        public static Matrix Matrix(Matrix4x4 m) => new(
            new(m.M11, -m.M12, -m.M13, -m.M14), new(-m.M21, m.M22, m.M23, m.M24),
            new(-m.M31, m.M32, m.M33, m.M34), new(-m.M41, m.M42, m.M43, m.M44));
    }

    /// <summary>The vertex data of one glTF mesh. The vertices of its parts follow one another in the same arrays.</summary>
    sealed class ModelMesh
    {
        readonly List<int[]> parts = [];
        readonly Vector3[] positions, normals;
        readonly Vector2[] uv;
        readonly Vector4[] colors, bones, weights;
        readonly bool hasTangents;

        /// <summary>Copies the vertices and triangles of a glTF mesh, and converts them to the engine's space.</summary>
        public ModelMesh(GltfMesh mesh)
        {
            var vertexCount = mesh.Primitives.Sum(CountVertices);
            positions = new Vector3[vertexCount];
            normals = MakeArray<Vector3>("NORMAL");
            uv = MakeArray<Vector2>("TEXCOORD_0");
            colors = MakeArray<Vector4>("COLOR_0");
            bones = MakeArray<Vector4>("JOINTS_0");
            weights = MakeArray<Vector4>("WEIGHTS_0");
            hasTangents = HasAttribute("TANGENT");
            Array.Fill(colors, Vector4.One);

            var firstVertex = 0;
            foreach (var primitive in mesh.Primitives)
            {
                Copy(primitive.GetVertexAccessor("POSITION").AsVector3Array(), positions, Mirror.Point);
                Copy(primitive.GetVertexAccessor("NORMAL")?.AsVector3Array(), normals, Mirror.Point);
                // In glTF files, v = 0 is the top row of a picture.
                Copy(primitive.GetVertexAccessor("TEXCOORD_0")?.AsVector2Array(), uv, static value => new(value.X, 1f - value.Y));
                Copy(primitive.GetVertexAccessor("COLOR_0")?.AsColorArray(), colors, static value => value);
                Copy(primitive.GetVertexAccessor("JOINTS_0")?.AsVector4Array(), bones, static value => value);
                Copy(primitive.GetVertexAccessor("WEIGHTS_0")?.AsVector4Array(), weights, static value => value);
                parts.Add(ReadTriangles(primitive, firstVertex));
                firstVertex += CountVertices(primitive);
            }

            static int CountVertices(MeshPrimitive primitive) => primitive.GetVertexAccessor("POSITION").Count;

            bool HasAttribute(string attribute) => mesh.Primitives.Any(primitive => primitive.GetVertexAccessor(attribute) is not null);

            // Attributes that no part of the mesh has get an empty array.
            T[] MakeArray<T>(string attribute) => HasAttribute(attribute) ? new T[vertexCount] : [];

            void Copy<T>(IReadOnlyList<T>? source, T[] target, Func<T, T> convert)
            {
                for (var i = 0; i < source?.Count; i++) target[firstVertex + i] = convert(source[i]);
            }
        }

        /// <summary>Creates the mesh, with one sub-mesh for each part. Missing normals are computed.</summary>
        public Mesh Make()
        {
            var mesh = new Mesh();
            mesh.Positions.Set(positions);
            mesh.Normals.Set(normals);
            mesh.Uv0.Set(uv);
            mesh.Colors.Set([.. colors.Select(color => (Color)color)]);
            mesh.Bones.Set(bones);
            mesh.Weights.Set(weights);
            for (var i = 0; i < parts.Count; i++) mesh.SetTriangles(parts[i], i);
            if (normals.Length == 0) mesh.RecalculateNormals();
            if (hasTangents) mesh.RecalculateTangents();
            return mesh;
        }

        /// <summary>
        /// Returns the triangles of a part. Its vertices begin at <paramref name="firstVertex"/> in the arrays of the mesh.
        /// </summary>
        static int[] ReadTriangles(MeshPrimitive primitive, int firstVertex)
        {
            var indices = new List<int>();
            foreach (var (a, b, c) in primitive.GetTriangleIndices())
            {
                // Front faces are counter-clockwise in glTF files and clockwise in the engine, so swap two corners of each triangle.
                indices.AddRange(firstVertex + a, firstVertex + c, firstVertex + b);
            }
            return [.. indices];
        }
    }
}
