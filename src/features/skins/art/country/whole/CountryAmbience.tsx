import { Ambience } from '../../shared/Ambience.tsx';

/** Draws a garden behind the page, with three larger flowers along the lower edge. */
export const CountryAmbience = () => (
  <>
    <Ambience className="vl-cs-field">
      <span className="is-blossom" />
      <span className="is-sprig" />
      <span className="is-garden" />
    </Ambience>
    <span className="vl-cs-decor is-tulip" aria-hidden />
    <span className="vl-cs-decor is-lavender" aria-hidden />
    <span className="vl-cs-decor is-clover" aria-hidden />
  </>
);
