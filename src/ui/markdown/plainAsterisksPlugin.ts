import type { Data, Processor } from 'unified';
import { spacedLetter } from './escapedSigns.ts';

type Extension = NonNullable<Data['micromarkExtensions']>[number];

const asterisk = 42;

/** Codes below 0 are line ends and tabs, and `null` is the end of the text. */
const isSpacedLetter = (code: number | null) =>
  code !== null && code >= 0 && spacedLetter.test(String.fromCharCode(code));

const asText: Extension = {
  text: {
    [asterisk]: {
      tokenize(effects, ok, nok) {
        return (sign) => {
          if (!isSpacedLetter(this.previous)) return nok(sign);
          effects.enter('data');
          effects.consume(sign);
          effects.exit('data');
          return (next) => (isSpacedLetter(next) ? ok(next) : nok(next));
        };
      },
    },
  },
};

/** Reads an asterisk between two letters or digits as text. */
export function plainAsterisksPlugin(this: Processor): void {
  const data = this.data();
  data.micromarkExtensions = [...(data.micromarkExtensions ?? []), asText];
}
