import { Ambience } from '../../shared/Ambience.tsx';

/** A garden behind the page, with some flowers in front of it. */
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
