using System.Text;

namespace Trelm.Tools;

/// <summary>A table as designers type it: its columns, and its lines by their keys.</summary>
sealed class DesignerTable
{
    /// <summary>A remark, and the names, attributes and types of the columns.</summary>
    public const int HeadLines = 4;

    /// <summary>So many a script can hold. Each table with something of its own counts, and each text that names a table.</summary>
    const int MostConstants = 65536;

    readonly string name;
    readonly TableColumn[] columns;
    readonly int[] keys;
    readonly Entry root = new();

    /// <summary>Where the cells of the current line are; one place more than it may have.</summary>
    readonly Range[] cells;

    /// <summary>The localization key of each text: equal ones share it.</summary>
    readonly Dictionary<string, string> ms_langDic = [];

    readonly HashSet<string> tableNames = [];
    int tables;

    /// <summary>What lies under one key: the next level, or a line.</summary>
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

    /// <exception cref="InvalidDataException">A designer has to mend the table.</exception>
    public static DesignerTable Read(string name, string text) => new(name, Lines(text));

    /// <summary>The breaks of all systems, also LF before CR; other signs that some count as breaks are text here.</summary>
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

    /// <param name="first">Fields whose texts get their keys before all others.</param>
    /// <param name="showsTexts">Writes each text beside its key.</param>
    /// <exception cref="InvalidDataException">A cell is wrong; the entries before it have been written.</exception>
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

    /// <summary>A later line takes the place of an earlier one with the same keys.</summary>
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

    /// <returns>False at a line with a wrong number of cells, which fails when it is written.</returns>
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

    /// <summary>The last cell may be missing: it is empty then.</summary>
    bool TryCut(string line)
    {
        var count = Cut(line);
        if (count == columns.Length - 1) cells[count] = line.Length..;
        return count == columns.Length || count == columns.Length - 1;
    }

    int Cut(string line) => line.AsSpan().Split(cells, ',');
}
