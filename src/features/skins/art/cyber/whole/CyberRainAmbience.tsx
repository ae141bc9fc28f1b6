import { useEffect, useRef } from 'react';
import { Ambience } from '../../shared/Ambience.tsx';
import { rainDigits } from './digitRain.ts';

/** Draws digits that fall behind the page, as on an old screen. */
export function CyberRainAmbience() {
  const canvas = useRef<HTMLCanvasElement>(null);
  useEffect(() => rainDigits(canvas.current!), []);
  return (
    <Ambience className="vl-cyber-ambience">
      <canvas ref={canvas} />
      <span className="vl-cyber-ambience__scanlines" />
    </Ambience>
  );
}
