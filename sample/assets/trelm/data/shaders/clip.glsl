// what a panel cuts away: the vertex part calls clipAt, the fragment part multiplies its alpha by inside()
#ifdef CLIPS
VARYING vec2 clip[CLIPS];
#endif

#vertex
#ifdef CLIPS
uniform vec4 _ClipX[CLIPS];
uniform vec4 _ClipY[CLIPS];
#endif

void clipAt(vec3 place)
{
#ifdef CLIPS
    for (int i = 0; i < CLIPS; i++)
        clip[i] = vec2(dot(_ClipX[i].xyz, vec3(place.xy, 1.0)), dot(_ClipY[i].xyz, vec3(place.xy, 1.0)));
#endif
}

#fragment
#ifdef CLIPS
uniform vec4 _ClipFade[CLIPS];
#endif

float inside()
{
    float alpha = 1.0;
#ifdef CLIPS
    for (int i = 0; i < CLIPS; i++)
    {
        vec2 edge = clamp((1.0 - abs(clip[i])) * _ClipFade[i].xy, 0.0, 1.0);
        alpha *= edge.x * edge.y;
    }
#endif
    return alpha;
}
