import { Ambience } from '../../shared/Ambience.tsx';

/** Draws a large abstract painting behind the page. */
export const HollandAmbience = () => (
  <Ambience className="vl-dsj-amb">
    <span className="is-rule-v" />
    <span className="is-rule-h" />
    <span className="is-red" />
    <span className="is-yellow" />
    <span className="is-blue" />
  </Ambience>
);
