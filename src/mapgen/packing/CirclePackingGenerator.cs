using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Trelm.Foundation;

namespace Trelm.MapGen;

/// <summary>
/// Pushes circles apart on the graphics card. Each circle is stored in one texel, and each step is a pass of packing.shader.
/// </summary>
public sealed class CirclePackingGenerator : IDisposable
{
    /// <summary>Number of circles that a cell can contain. Any further circle is ignored.</summary>
    const int CellSlots = 32;

    /// <summary>Number of circles in a row of the textures that contain one texel for each circle.</summary>
    const int CirclesInRow = 256;

    /// <summary>Number of circle ids in a row of the texture that lists the circles of each cell.</summary>
    const int SlotsInRow = 1024;

    /// <summary>
    /// The highest number of passes is the square of this. Thousands of circles can need more than 32 passes, but fewer than 1024.
    /// </summary>
    readonly int MAX_LOOP = 32;

    /// <summary>The material with packing.shader, which does all the work.</summary>
    readonly Material generateCS = new(Shaders.Load("packing.shader"));

    /// <summary>Indices of the shader passes that compute the forces on the circles, and that move the circles.</summary>
    readonly int processForceK, processMovementK;

    /// <summary>
    /// Indices of the shader passes that find the place of each circle in the lists of the cells, and that write its id there.
    /// </summary>
    readonly int findPlacesPass, fillListsPass;

    /// <summary>The commands that fill the lists of the cells.</summary>
    readonly CommandBuffer listCommands = new();

    /// <summary>A mesh with one point for each circle.</summary>
    readonly Mesh points = new();

    /// <summary>The circles and cells of the current packing, as they are exchanged with the graphics card.</summary>
    CircleStruct[] circlesST = [];
    CellStruct[] cellsST = [];

    public CirclePackingGenerator()
    {
        var shader = generateCS.Shader!;
        processForceK = shader.FindPass("ProcessForce");
        processMovementK = shader.FindPass("ProcessMovement");
        findPlacesPass = shader.FindPass("Rank");
        fillListsPass = shader.FindPass("File");
    }

    /// <summary>
    /// The circles that <see cref="GenerateRandom"/> has created last. Their positions are up to date, but the lists in the cells are still
    /// from before the circles were pushed apart.
    /// </summary>
    public CirclePackingCells? cells { get; private set; }

    /// <summary>Creates circles at random positions in a rectangle, and pushes them apart.</summary>
    /// <param name="gapRange">
    /// The smallest and the greatest gap around a circle, as a multiple of <paramref name="radius"/>. The gap is added to the radius of the
    /// circle.
    /// </param>
    /// <param name="radius">Radius of a circle without its gap.</param>
    /// <param name="density">The part of the rectangle that the circles cover without their gaps, approximately.</param>
    /// <returns>The number of passes that were needed.</returns>
    public int GenerateRandom(Vector2 origin, Vector2 size, Vector2 gapRange, float radius, float density, int seed)
    {
        cells = new(CirclePackingCells.RandomMethod.Normal);
        // A cell has to be at least as wide as the largest circle. Make it twice as wide.
        var largestRadius = radius * (MathF.Max(gapRange.X, gapRange.Y) + 1f);
        cells.InitCell(origin, size, radius, tile: 4f * largestRadius);
        cells.GenerateRandom(gapRange, density, seed);
        return Process(cells);
    }

    /// <summary>Pushes the circles of a packing apart.</summary>
    /// <returns>The number of passes that were needed.</returns>
    public int Process(CirclePackingCells packing)
    {
        if (!Graphics.IsAvailable)
            throw new InvalidOperationException("There is no graphics card. Use CirclePackingCells.Process, which works on the processor.");
        Prepare(packing);
        var passCount = Run(packing);
        for (var i = 0; i < circlesST.Length; i++)
        {
            packing.circles[i].center = circlesST[i].center;
            packing.circles[i].cellIndex = circlesST[i].cid;
        }
        return passCount;
    }

    public void Dispose()
    {
        EngineObject.DestroyNow(points);
        EngineObject.DestroyNow(generateCS);
    }

    /// <summary>Copies the circles and cells into the form that the shader needs.</summary>
    void Prepare(CirclePackingCells packing)
    {
        // Copy the ids of the circles in each cell. They are stored in two arrays of 16.
        cellsST = new CellStruct[packing.cellCount];
        for (var i = 0; i < cellsST.Length; i++)
        {
            ref var cell = ref cellsST[i];
            cell.valid = 1;
            // Leave out free places, because the shader stops reading at the first one.
            int[] ids = [.. packing.cells[i].Where(static id => id >= 0)];
            for (var slot = 0; slot < CellSlots; slot++)
            {
                var id = slot < ids.Length ? ids[slot] : -1;
                if (slot < CellSlots / 2) cell.cells0[slot] = id;
                else cell.cells1[slot - CellSlots / 2] = id;
            }
        }
        circlesST = [.. packing.circles.Select(static circle => new CircleStruct
        {
            center = circle.center,
            force = circle.force,
            radius = circle.radius,
            cid = circle.cellIndex,
        })];
        // The meaning of these values is described in packing.shader.
        generateCS.SetVector("_CellInfo", new(packing.cellsSize.X, packing.cellsSize.Y, circlesST.Length, 0f));
        generateCS.SetVector("_MapInfo", new(packing.worldBase, packing.cellSize.X, packing.cellSize.Y));
        generateCS.SetFloat("_Tolerance", CirclePackingCells.EPSILON);
        // FillLists() draws one point for each circle. The shader calculates the positions of the points, so they are not set here.
        points.Positions.Resize(circlesST.Length);
        points.SetIndices([.. Enumerable.Range(0, circlesST.Length)], MeshTopology.Points);
    }

    /// <summary>Runs passes on the graphics card until no circle is pushed any more, and returns their number.</summary>
    int Run(CirclePackingCells packing)
    {
        var circleRows = Rows(circlesST.Length, CirclesInRow);
        var cellRows = Rows(packing.cellCount * CellSlots, SlotsInRow);
        using Buffers circles = new(CirclesInRow, circleRows);
        using Buffers lists = new(SlotsInRow, cellRows);
        using Buffers forces = new(CirclesInRow, circleRows);
        using Buffers ranks = new(CirclesInRow, circleRows);
        // Each texel holds the centre, the radius and the cell of a circle.
        circles.Upload(texels =>
        {
            for (var i = 0; i < circlesST.Length; i++) texels[i] = new(circlesST[i].center, circlesST[i].radius, circlesST[i].cid);
        });
        lists.Upload(texels =>
        {
            texels.Fill(new(-1f));
            for (var i = 0; i < cellsST.Length * CellSlots; i++)
            {
                ref var cell = ref cellsST[i / CellSlots];
                var slot = i % CellSlots;
                texels[i] = new(slot < CellSlots / 2 ? cell.cells0[slot] : cell.cells1[slot - CellSlots / 2]);
            }
        });

        var pass = 0;
        while (pass++ < MAX_LOOP * MAX_LOOP)
        {
            // Compute the forces between overlapping circles, and move the circles.
            generateCS.SetTexture("_Circles", circles.Now);
            generateCS.SetTexture("_Cells", lists.Now);
            Graphics.Blit(circles.Now, forces.Now, generateCS, processForceK);
            generateCS.SetTexture("_Forces", forces.Now);
            Graphics.Blit(circles.Now, circles.Next, generateCS, processMovementK);
            circles.Swap();

            // Update the lists of the cells: first find the place of each circle in the new lists, and then write its id there.
            generateCS.SetTexture("_Circles", circles.Now);
            Graphics.Blit(circles.Now, ranks.Now, generateCS, findPlacesPass);
            FillLists(lists, ranks);

            // Stop when no circle was pushed in this pass. The shader has stored the force on each circle in x and y, and in z whether the
            // circle was pushed.
            forces.Download(texels =>
            {
                for (var i = 0; i < circlesST.Length; i++)
                {
                    circlesST[i].force = new(texels[i].X, texels[i].Y);
                    circlesST[i].dirty = (int)texels[i].Z;
                }
            });
            if (!Array.Exists(circlesST, static circle => circle.dirty == 1)) break;
        }
        circles.Download(texels =>
        {
            for (var i = 0; i < circlesST.Length; i++)
            {
                circlesST[i].center = new(texels[i].X, texels[i].Y);
                circlesST[i].cid = (int)texels[i].W;
            }
        });
        return pass;
    }

    /// <summary>
    /// Fills the lists of the cells again after the circles have moved. The lists are a texture. Each circle is drawn there as a point,
    /// whose position is the circle's place in the lists, and whose colour is its id.
    /// </summary>
    /// <param name="lists">The ids of the circles in each cell.</param>
    /// <param name="ranks">For each circle, its place in the lists.</param>
    void FillLists(Buffers lists, Buffers ranks)
    {
        generateCS.SetTexture("_Ranks", ranks.Now);
        listCommands.Clear();
        listCommands.SetTarget(lists.Next);
        // Mark all places as free (-1) before the circles are drawn.
        listCommands.ClearTarget(new Color(-1f, -1f, -1f, -1f), depth: false);
        listCommands.DrawMesh(points, Matrix.Identity, generateCS, pass: fillListsPass);
        Graphics.Execute(listCommands);
        lists.Swap();
    }

    /// <summary>Returns the number of texture rows that a number of values needs.</summary>
    static int Rows(int count, int countPerRow) => Math.Max(1, (count + countPerRow - 1) / countPerRow);

    /// <summary>A circle with the values that are exchanged with the graphics card.</summary>
    [StructLayout(LayoutKind.Sequential, Pack = 4)]
    internal struct CircleStruct
    {
        public Vector2 center, force;
        public float radius;

        /// <summary>Index of the circle's cell, or -1 when it is in none.</summary>
        public int cid;

        /// <summary>1 when the circle was pushed in the last pass, otherwise 0.</summary>
        public int dirty;
    }

    /// <summary>The ids of the circles in a cell.</summary>
    [StructLayout(LayoutKind.Sequential, Pack = 4)]
    internal struct CellStruct
    {
        public FixedIntArray16 cells0, cells1;

        /// <summary>1 for each cell of the packing. The current shader does not need this number.</summary>
        public int valid;
    }

    /// <summary>
    /// An array of 16 numbers that is stored inside its struct. Reading outside of the array returns -1, and writing there has no effect.
    /// </summary>
    internal struct FixedIntArray16
    {
        Items items;

        public int this[int index]
        {
            readonly get => (uint)index < 16 ? items[index] : -1;
            set
            {
                if ((uint)index < 16) items[index] = value;
            }
        }

        [InlineArray(16)]
        struct Items
        {
            int i0;
        }
    }

    /// <summary>Values on the graphics card, stored in two textures: a shader reads one of them while it writes the other.</summary>
    sealed class Buffers(int width, int height) : IDisposable
    {
        /// <summary>A copy in main memory, for the exchange with the graphics card.</summary>
        readonly Texture2D copy = new(width, height, TextureFormat.RgbaFloat) { Filter = TextureFilter.Point };

        public delegate void TexelAction(Span<Vector4> texels);

        /// <summary>The texture with the current values.</summary>
        public RenderTexture Now { get; private set; } = Make(width, height);

        /// <summary>The texture to which a shader writes the new values. <see cref="Swap"/> makes them the current ones.</summary>
        public RenderTexture Next { get; private set; } = Make(width, height);

        public void Swap() => (Now, Next) = (Next, Now);

        /// <summary>Copies values to the graphics card.</summary>
        /// <param name="fill">Writes the values.</param>
        public void Upload(TexelAction fill)
        {
            fill(MemoryMarshal.Cast<byte, Vector4>(copy.Pixels));
            copy.Apply();
            Graphics.Blit(copy, Now);
        }

        /// <summary>Copies the current values from the graphics card.</summary>
        /// <param name="read">Reads the values.</param>
        public void Download(TexelAction read)
        {
            TextureExtension.CopyToTexture(Now, copy);
            read(MemoryMarshal.Cast<byte, Vector4>(copy.Pixels));
        }

        public void Dispose()
        {
            EngineObject.DestroyNow(copy);
            EngineObject.DestroyNow(Now);
            EngineObject.DestroyNow(Next);
        }

        static RenderTexture Make(int width, int height) => new(width, height, 0, TextureFormat.RgbaFloat) { Filter = TextureFilter.Point };
    }
}
