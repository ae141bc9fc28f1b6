import { useEffect, useRef } from 'react';
import { rainDigits } from './digitRain.ts';

/** Digits that rain behind the page, as on an old screen. */
export function CyberRainAmbience() {
  const canvas = useRef<HTMLCanvasElement>(null);
  useEffect(() => rainDigits(canvas.current!), []);
  return (
    <span className="vl-cyber-ambience" aria-hidden>
      <canvas ref={canvas} />
      <span className="vl-cyber-ambience__scanlines" />
    </span>
  );
}
