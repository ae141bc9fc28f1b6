import { useReducedMotion } from '#ui/environment/reducedMotion.ts';
import { Ambience } from '../../shared/Ambience.tsx';

/** Draws an old screen behind the page, with a light that moves across the screen. */
export const AtompunkAmbience = () => (
  <Ambience className="vl-ap-ambience">
    <span className="vl-ap-ambience__grain" />
    <span className="vl-ap-ambience__scanlines" />
    {!useReducedMotion() && <span className="vl-ap-ambience__sweep" />}
  </Ambience>
);
