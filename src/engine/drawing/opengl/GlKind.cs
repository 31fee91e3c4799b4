namespace Trelm.Engine;

/// <summary>The kinds of OpenGL objects.</summary>
enum GlKind { Texture, Buffer, VertexArray, Framebuffer, Renderbuffer, Program }
