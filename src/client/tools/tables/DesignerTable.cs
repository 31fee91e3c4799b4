using System.Text;

namespace Trelm.Tools;

/// <summary>A table as the designers write it: its columns, and its lines sorted into a tree by their key columns.</summary>
sealed class DesignerTable
{
    /// <summary>Number of lines before the data: a remark, and the names, attributes and types of the columns.</summary>
    public const int HeadLines = 4;

    /// <summary>
    /// The highest number of constants in a Lua script. Each table that contains values or text keys needs one, and so does each different
    /// text that is used as the name of a table.
    /// </summary>
    const int MostConstants = 65536;

    readonly string name;
    readonly TableColumn[] columns;
    readonly int[] keys;
    readonly Entry root = new();

    /// <summary>
    /// Start and end of each cell in the current line. There is one element more than there are columns, so that a line with too many cells
    /// is noticed.
    /// </summary>
    readonly Range[] cells;

    /// <summary>The localization key of each text. Equal texts share one key.</summary>
    readonly Dictionary<string, string> ms_langDic = [];

    readonly HashSet<string> tableNames = [];
    int tables;

    /// <summary>The content of one key: a line of the table, or the entries of the next key column.</summary>
    sealed class Entry
    {
        public string Line = "";
        public OrderedDictionary<string, Entry>? Next;

        public Entry this[string key] => (Next ??= []).TryGetValue(key, out var entry) ? entry : Next[key] = new();
    }

    DesignerTable(string name, IEnumerable<string> text)
    {
        this.name = name;
        using var lines = text.GetEnumerator();
        lines.MoveNext();
        string[] names = Row(), attributes = Row(), types = Row();
        columns = [.. names.Select((field, i) => new TableColumn(i, field, Cell(attributes, i), Cell(types, i)))];
        if (attributes.Length != names.Length || types.Length != names.Length) throw Uneven();
        cells = new Range[columns.Length + 1];
        keys = [.. Enumerable.Range(0, columns.Length).Where(i => columns[i].IsKey)];
        if (keys.Length is 0 or > 3) throw new InvalidDataException("error invalid keys count");
        foreach (var key in keys)
            if (!TableColumn.KeyTypes.Contains(columns[key].Type)) throw new InvalidDataException($"invalid key type {columns[key].Type}");
        tableNames.UnionWith(columns.Where(static column => column is { IsWritten: true, IsList: true }).Select(static column => column.Name).Append("Table"));
        while (lines.MoveNext())
            if (lines.Current.Length > 0) Add(lines.Current);

        string[] Row() => lines.MoveNext() ? lines.Current.Trim().Split(',') : throw new InvalidDataException("error the table has fewer than four lines");
        string Cell(string[] row, int i) => i < row.Length ? row[i] : throw Uneven();
        static InvalidDataException Uneven() => new("error table title column count not valid");
    }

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
            start = end + (end + 1 < text.Length && text[end + 1] is '\r' or '\n' && text[end + 1] != text[end] ? 2 : 1);
        }
    }

    /// <param name="first">Names of fields whose texts get their localization keys before all other texts.</param>
    /// <param name="showsTexts">True to write each text next to its localization key.</param>
    /// <exception cref="InvalidDataException">A cell is invalid. The entries before it have already been written.</exception>
    public void Write(TextWriter writer, IEnumerable<string> first, bool showsTexts)
    {
        foreach (var field in first)
            if (!KeyTexts(root, "", field)) break;
        writer.Write("--\nTable={\n");
        if (HasNames(0)) tables++;
        StringBuilder text = new();
        foreach (var (key, entry) in root.Next ?? [])
        {
            Write(text.Clear(), 0, "", key, entry, showsTexts);
            if (tables + tableNames.Count > MostConstants) throw new InvalidDataException($"error more than {MostConstants} tables and lists");
            writer.Write(text.Append("},\n\n"));
        }
        writer.Write("}\nreturn Table");
    }

    /// <summary>Adds a line under its keys. It replaces an earlier line with the same keys.</summary>
    void Add(string line)
    {
        var count = Cut(line);
        var entry = root;
        foreach (var key in keys)
            entry = key < count && line[cells[key]] is { Length: > 0 } text ? entry[text] : throw new InvalidDataException($"invalid key value {line}");
        entry.Line = line;
    }

    void Write(StringBuilder to, int level, string path, string key, Entry entry, bool showsTexts)
    {
        to.Append(' ', level * TableColumn.Indent).Append('[');
        if (HasNames(level))
        {
            to.AppendQuoted(key, '"');
            tableNames.Add(key);
        }
        else to.Append(key);
        to.Append("]={\n");
        if (entry.Next is null || HasNames(level + 1)) tables++;
        path += "#" + key;
        if (entry.Next is null)
        {
            WriteFields(to, path, entry.Line, showsTexts);
            return;
        }
        foreach (var (next, below) in entry.Next)
        {
            Write(to, level + 1, path, next, below, showsTexts);
            to.Append(' ', (level + 1) * TableColumn.Indent).Append("},\n");
        }
    }

    bool HasNames(int level) => columns[keys[level]].Type == "string";

    void WriteFields(StringBuilder to, string path, string line, bool showsTexts)
    {
        if (!TryCut(line)) throw new InvalidDataException("data error data values column count error " + line);
        for (var i = 0; i < columns.Length; i++)
        {
            var column = columns[i];
            if (!column.IsWritten) continue;
            var indent = keys.Length * TableColumn.Indent;
            if (column.Type == TableColumn.Text) column.WriteText(to, indent, KeyOf(column, path, line[cells[i]]), showsTexts ? line[cells[i]] : null);
            else if (column.Write(to, indent, line.AsSpan(cells[i]), line)) tables++;
        }
    }

    /// <summary>Creates the localization keys for all texts of a field.</summary>
    /// <returns>False when a line has the wrong number of cells. Writing that line reports the error later.</returns>
    bool KeyTexts(Entry entry, string path, string field)
    {
        if (entry.Next is not null) return entry.Next.All(next => KeyTexts(next.Value, $"{path}#{next.Key}", field));
        if (!TryCut(entry.Line)) return false;
        for (var i = 0; i < columns.Length; i++)
            if (columns[i].Name == field) KeyOf(columns[i], path, entry.Line[cells[i]]);
        return true;
    }

    string KeyOf(TableColumn column, string path, string text) =>
        ms_langDic.TryGetValue(text, out var key) ? key : ms_langDic[text] = $"{name}#{column.Name}{path}";

    /// <summary>
    /// Finds the cells of a line. Returns false when their number is wrong. Only the last cell may be missing, which then counts as empty.
    /// </summary>
    bool TryCut(string line)
    {
        var count = Cut(line);
        if (count == columns.Length - 1) cells[count] = line.Length..;
        return count == columns.Length || count == columns.Length - 1;
    }

    int Cut(string line) => line.AsSpan().Split(cells, ',');
}
