using System.Text;

namespace Trelm.Tools;

/// <summary>
/// A table that the designers have written as a CSV file. It has up to three key columns. The lines are stored in a tree with one level for
/// each key column, because the Lua script has nested tables in the same way.
/// </summary>
sealed class DesignerTable
{
    /// <summary>Number of lines before the data: a remark, and the names, attributes and types of the columns.</summary>
    public const int HeadLines = 4;

    /// <summary>The greatest number of constants with which LuaJIT can load a script.</summary>
    /// <remarks>
    /// LuaJIT stores the names of tables as constants, and also the tables themselves. For example,
    /// <c>Table={["tank"]={sizes={1,2}}}</c> has six constants: three tables, and the names "Table", "tank" and "sizes". A table is no
    /// constant if it is empty, or if it only contains other tables under numbers, such as <c>{[1]={...}}</c>.
    /// </remarks>
    const int MaxConstants = 65536;

    /// <summary>The greatest number of key columns in a table.</summary>
    const int MaxKeyColumns = 3;

    readonly string name;
    readonly TableColumn[] columns;

    /// <summary>Indices of the key columns.</summary>
    readonly int[] keyColumns;

    readonly Entry root = new();

    /// <summary>
    /// Start and end of each cell in the current line. There is one element more than there are columns, so that a line with too many cells
    /// is noticed.
    /// </summary>
    readonly Range[] cellRanges;

    /// <summary>The localization key of each text. Equal texts share one key.</summary>
    readonly Dictionary<string, string> ms_langDic = [];

    /// <summary>All different names of tables in the script. Each of them is a constant, see <see cref="MaxConstants"/>.</summary>
    readonly HashSet<string> tableNames = [];

    /// <summary>
    /// Number of tables in the script that LuaJIT stores as constants. They are counted because LuaJIT limits the number of constants, see
    /// <see cref="MaxConstants"/>.
    /// </summary>
    int constantTableCount;

    /// <summary>
    /// A node of the tree of keys. In the level of the last key column, each node contains a line of the table. In all levels above, it
    /// contains the nodes of the next key column.
    /// </summary>
    sealed class Entry
    {
        /// <summary>The line of the table. Empty in the levels above the last one.</summary>
        public string Line = "";

        /// <summary>The nodes of the next key column by their keys. Null in the last level.</summary>
        public OrderedDictionary<string, Entry>? Children;

        public Entry GetOrAddChild(string key)
        {
            Children ??= [];
            if (Children.TryGetValue(key, out var child)) return child;
            child = new();
            Children.Add(key, child);
            return child;
        }
    }

    /// <summary>Reads the header and all lines. Throws if the table is invalid.</summary>
    DesignerTable(string name, IEnumerable<string> text)
    {
        this.name = name;
        using var lines = text.GetEnumerator();
        // Skip the remark in the first line.
        lines.MoveNext();
        var names = ReadHeader();
        var attributes = ReadHeader();
        var types = ReadHeader();
        columns = [.. names.Select((field, i) => new TableColumn(i, field, Cell(attributes, i), Cell(types, i)))];
        // Cell() has already found missing cells, so here the lines can only have too many.
        if (attributes.Length != names.Length || types.Length != names.Length) throw UnevenHeaders();

        // The additional element receives the cells of a line that has too many of them.
        cellRanges = new Range[columns.Length + 1];
        keyColumns = [.. Enumerable.Range(0, columns.Length).Where(i => columns[i].IsKey)];
        if (keyColumns.Length is 0 or > MaxKeyColumns) throw new InvalidDataException("error invalid keys count");
        foreach (var column in keyColumns)
        {
            var type = columns[column].Type;
            if (!TableColumn.KeyTypes.Contains(type)) throw new InvalidDataException($"invalid key type {type}");
        }

        // LuaJIT limits the number of constants in a script, and the names of tables are constants. So collect these names to count them.
        // The outermost table is called "Table", and each list is a table with the name of its column.
        tableNames.Add("Table");
        foreach (var column in columns)
            if (column.IsWritten && column.IsList) tableNames.Add(column.Name);
        while (lines.MoveNext())
            if (lines.Current.Length > 0) AddLine(lines.Current);

        string[] ReadHeader()
        {
            if (!lines.MoveNext()) throw new InvalidDataException("error the table has fewer than four lines");
            return lines.Current.Trim().Split(',');
        }

        string Cell(string[] header, int column) => column < header.Length ? header[column] : throw UnevenHeaders();
        static InvalidDataException UnevenHeaders() => new("error table title column count not valid");
    }

    /// <summary>Reads a table from the text of its CSV file.</summary>
    /// <exception cref="InvalidDataException">The table has an error that a designer has to correct.</exception>
    public static DesignerTable Read(string name, string text) => new(name, Lines(text));

    /// <summary>
    /// Splits a text into lines. CR, LF, and both together in any order count as one line break. Other characters that some programs treat
    /// as line breaks belong to the text.
    /// </summary>
    public static IEnumerable<string> Lines(string text)
    {
        for (var start = 0; ;)
        {
            var length = text.AsSpan(start).IndexOfAny('\r', '\n');
            if (length < 0)
            {
                yield return text[start..];
                yield break;
            }
            var end = start + length;
            yield return text[start..end];
            var next = end + 1 < text.Length ? text[end + 1] : '\0';
            var isCrWithLf = next is '\r' or '\n' && next != text[end];
            start = end + (isCrWithLf ? 2 : 1);
        }
    }

    /// <summary>Writes the table as a Lua script.</summary>
    /// <param name="first">
    /// Names of fields whose texts get their localization keys before all other texts. Equal texts share a key, which is named after the
    /// field that comes first.
    /// </param>
    /// <param name="writesTextsNextToKeys">True to write each text next to its localization key.</param>
    /// <exception cref="InvalidDataException">A cell is invalid. The entries before it have already been written.</exception>
    public void Write(TextWriter writer, IEnumerable<string> first, bool writesTextsNextToKeys)
    {
        foreach (var field in first)
        {
            // A line with the wrong number of cells ends this loop. The error is not lost: WriteEntry throws when it reaches the line.
            if (!CreateLocalizationKeys(root, path: "", field)) break;
        }
        writer.Write("--\nTable={\n");
        // LuaJIT limits the number of constants in a script, and most tables are constants (see MaxConstants). So count the outermost table
        // here, and the tables inside in WriteEntry().
        CountTableOfTables(keyLevel: 0);
        StringBuilder text = new();
        foreach (var (key, entry) in root.Children ?? [])
        {
            text.Clear();
            WriteEntry(text, level: 0, path: "", key, entry, writesTextsNextToKeys);
            // LuaJIT limits the constants in a script. It also stores the names of tables as constants, so they count as well.
            var constantCount = constantTableCount + tableNames.Count;
            if (constantCount > MaxConstants) throw new InvalidDataException($"error more than {MaxConstants} tables and lists");
            // WriteEntry leaves the table open. Close it, and add an empty line before the next one.
            text.Append("},\n\n");
            writer.Write(text);
        }
        writer.Write("}\nreturn Table");
    }

    /// <summary>Stores a line in the tree, under the values of its key columns. It replaces an earlier line with the same keys.</summary>
    void AddLine(string line)
    {
        var cellCount = SplitCells(line);
        var entry = root;
        foreach (var column in keyColumns)
        {
            var key = column < cellCount ? line[cellRanges[column]] : "";
            if (key.Length == 0) throw new InvalidDataException($"invalid key value {line}");
            entry = entry.GetOrAddChild(key);
        }
        entry.Line = line;
    }

    /// <summary>
    /// Writes the table of one key, but not its closing bracket. The caller writes the bracket, because the line breaks after it depend on
    /// the level. This method also counts the constants in the script, see <see cref="MaxConstants"/>.
    /// </summary>
    /// <param name="level">Number of keys above this one.</param>
    /// <param name="path">All keys above this one, each after a "#". They are a part of the localization keys.</param>
    /// <param name="writesTextsNextToKeys">True to write each text next to its localization key.</param>
    void WriteEntry(StringBuilder to, int level, string path, string key, Entry entry, bool writesTextsNextToKeys)
    {
        to.Append(' ', level * TableColumn.Indent).Append('[');
        if (HasTextKeys(level))
        {
            to.AppendQuoted(key, '"');
            // The key is the name of a table, which counts as a constant (see MaxConstants).
            tableNames.Add(key);
        }
        else to.Append(key);
        to.Append("]={\n");
        path += "#" + key;
        if (entry.Children is null)
        {
            // This table has fields, so it counts as a constant (see MaxConstants).
            constantTableCount++;
            WriteFields(to, path, entry.Line, writesTextsNextToKeys);
            return;
        }
        CountTableOfTables(keyLevel: level + 1);
        foreach (var (childKey, child) in entry.Children)
        {
            WriteEntry(to, level + 1, path, childKey, child, writesTextsNextToKeys);
            to.Append(' ', (level + 1) * TableColumn.Indent).Append("},\n");
        }
    }

    /// <summary>
    /// Counts a table that contains other tables, if it is a constant. LuaJIT stores such a table as a constant only if its keys are texts,
    /// and limits the number of constants in a script (<see cref="MaxConstants"/>).
    /// </summary>
    /// <param name="keyLevel">Level of the keys in the table.</param>
    void CountTableOfTables(int keyLevel)
    {
        if (HasTextKeys(keyLevel)) constantTableCount++;
    }

    /// <summary>Returns true if the keys of a level are texts. Otherwise they are numbers.</summary>
    bool HasTextKeys(int level) => columns[keyColumns[level]].Type == "string";

    /// <summary>Writes the cells of a line as the fields of a Lua table.</summary>
    /// <param name="path">All keys of the line, each after a "#".</param>
    /// <param name="writesTextsNextToKeys">True to write each text next to its localization key.</param>
    void WriteFields(StringBuilder to, string path, string line, bool writesTextsNextToKeys)
    {
        if (!TrySplitLine(line)) throw new InvalidDataException("data error data values column count error " + line);
        var indent = keyColumns.Length * TableColumn.Indent;
        for (var i = 0; i < columns.Length; i++)
        {
            var column = columns[i];
            if (!column.IsWritten) continue;
            if (column.Type == TableColumn.Text)
            {
                var text = line[cellRanges[i]];
                column.WriteText(to, indent, GetLocalizationKey(column, path, text), writesTextsNextToKeys ? text : null);
                continue;
            }
            var isFilledList = column.Write(to, indent, line.AsSpan(cellRanges[i]), line);
            // A list is written as a table, which counts as a constant unless it is empty (see MaxConstants).
            if (isFilledList) constantTableCount++;
        }
    }

    /// <summary>Creates the localization keys for all texts of a field.</summary>
    /// <returns>False when a line has the wrong number of cells. Writing that line reports the error later.</returns>
    bool CreateLocalizationKeys(Entry entry, string path, string field)
    {
        if (entry.Children is not null)
            return entry.Children.All(child => CreateLocalizationKeys(child.Value, $"{path}#{child.Key}", field));
        if (!TrySplitLine(entry.Line)) return false;
        // GetLocalizationKey stores the key that it creates, so its result is not needed here.
        for (var i = 0; i < columns.Length; i++)
            if (columns[i].Name == field) GetLocalizationKey(columns[i], path, entry.Line[cellRanges[i]]);
        return true;
    }

    /// <summary>Returns the localization key of a text. A new text gets a key that names the place where it is used first.</summary>
    string GetLocalizationKey(TableColumn column, string path, string text)
    {
        if (ms_langDic.TryGetValue(text, out var key)) return key;
        key = $"{name}#{column.Name}{path}";
        ms_langDic.Add(text, key);
        return key;
    }

    /// <summary>
    /// Finds the cells of a line. Returns false when their number is wrong. Only the last cell may be missing, which then counts as empty.
    /// </summary>
    bool TrySplitLine(string line)
    {
        var cellCount = SplitCells(line);
        var isLastMissing = cellCount == columns.Length - 1;
        if (isLastMissing) cellRanges[cellCount] = line.Length..;
        return isLastMissing || cellCount == columns.Length;
    }

    /// <summary>Finds the cells of a line, and returns their number.</summary>
    int SplitCells(string line) => line.AsSpan().Split(cellRanges, ',');
}
