using System.Buffers.Binary;
using System.Net;
using System.Net.Sockets;
using Trelm.Battle;
using Trelm.Scripts;

namespace Trelm.Benchmarks;

/// <summary>
/// Measures a million messages on their way from a local server to a script. The baseline is a minimal socket reader that calls the same
/// script function.
/// </summary>
public class ServerFrames
{
    /// <summary>Number of messages, and how many of them the server sends at once.</summary>
    const int Frames = 1_000_000, FramesAtOnce = 1_000;

    /// <summary>Size of a message in bytes, without and with the four bytes that contain its length.</summary>
    const int BodySize = 64, FrameSize = 4 + BodySize;

    readonly EntityAdmin admin = new();
    readonly TcpListener listener = new(IPAddress.Loopback, 0);
    LuaFunction received = null!;

    /// <summary>Starts a local server, and the script function that receives the messages.</summary>
    [GlobalSetup]
    public void Open()
    {
        Log.Output = null;
        EntityAdminUtil.Running = admin;
        admin.netMgr.Init();
        var lua = admin.luaMgr.Open();
        // Each message contains its number. The script checks it, so a lost or misplaced message fails the benchmark.
        lua.RunText("""
            count = 0
            local LuaProtocalData, byte = LuaProtocalData, string.byte
            luaProtocalDataMgr = { HandleMsg = function()
                local a, b, c = byte(LuaProtocalData.datas, LuaProtocalData.offset + 1, LuaProtocalData.offset + 3)
                if a * 65536 + b * 256 + c ~= count then error('message ' .. count .. ' is missing') end
                count = count + 1
            end }
            """);
        received = admin.luaMgr.LuaFuncHandleMsg!;
        listener.Start();
    }

    [GlobalCleanup]
    public void Close()
    {
        listener.Stop();
        admin.netMgr.tcpConc.Close();
        admin.luaMgr.Close();
    }

    /// <summary>Reads all messages with a simple loop, which calls the script function directly.</summary>
    [Benchmark(Baseline = true, OperationsPerInvoke = Frames)]
    public void BareReader()
    {
        var socket = new Socket(AddressFamily.InterNetwork, SocketType.Stream, ProtocolType.Tcp);
        socket.Connect(listener.LocalEndpoint);
        var sending = Send();
        var buffer = new byte[10240];
        var bytesReceived = 0;
        for (var messagesLeft = Frames; messagesLeft > 0;)
        {
            bytesReceived += socket.Receive(buffer.AsSpan(bytesReceived));
            var start = 0;
            for (; bytesReceived - start >= FrameSize; start += FrameSize, messagesLeft--)
            {
                LuaProtocalData.datas = buffer.AsSpan(start + 4, BodySize).ToArray();
                // The first byte of a message only tells whether the rest is compressed.
                LuaProtocalData.offset = 1;
                LuaProtocalData.length = BodySize - 1;
                received.Call();
            }
            // Move the beginning of an incomplete message to the start of the buffer.
            buffer.AsSpan(start, bytesReceived - start).CopyTo(buffer);
            bytesReceived -= start;
        }
        socket.Dispose();
        sending.Wait();
        Check();
    }

    /// <summary>Receives all messages with the client's own connection.</summary>
    [Benchmark(OperationsPerInvoke = Frames)]
    public void Client()
    {
        var connection = admin.netMgr.tcpConc;
        connection.Connect("127.0.0.1", ((IPEndPoint)listener.LocalEndpoint).Port);
        var sending = Send();
        var counted = admin.luaMgr.luaState!.Globals;
        while (!connection.IsConnected()) admin.netMgr.Update();
        while (counted.Get<int>("count") < Frames) admin.netMgr.Update();
        connection.Reset(isAbnormal: false);
        sending.Wait();
        Check();
    }

    /// <summary>Throws when the scripts have not received all messages, and resets their count.</summary>
    void Check()
    {
        var globals = admin.luaMgr.luaState!.Globals;
        if (globals.Get<int>("count") != Frames) throw new InvalidOperationException("Some messages were lost.");
        globals.Set("count", 0);
    }

    /// <summary>Accepts a client and sends it all messages, on a thread of its own.</summary>
    Task Send() => Task.Factory.StartNew(() =>
    {
        using var server = listener.AcceptSocket();
        var frames = new byte[FramesAtOnce * FrameSize];
        for (var number = 0; number < Frames;)
        {
            for (var at = 0; at < frames.Length; at += FrameSize, number++)
            {
                BinaryPrimitives.WriteInt32BigEndian(frames.AsSpan(at), BodySize);
                BinaryPrimitives.WriteInt32BigEndian(frames.AsSpan(at + 4), number);
            }
            server.Send(frames);
        }
        // Keep the connection open until the client has read everything and closes it.
        while (server.Receive(frames) > 0) { }
    }, TaskCreationOptions.LongRunning);
}
