import { Ambience } from '../../shared/Ambience.tsx';

/** The page as a large painting. */
export const HollandAmbience = () => (
  <Ambience className="vl-dsj-amb">
    <span className="is-rule-v" />
    <span className="is-rule-h" />
    <span className="is-red" />
    <span className="is-yellow" />
    <span className="is-blue" />
  </Ambience>
);
