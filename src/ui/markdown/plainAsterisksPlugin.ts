import type { Data, Processor } from 'unified';
import { plainAsterisks } from './escapedSigns.ts';

type Extension = NonNullable<Data['micromarkExtensions']>[number];

const asterisk = 42;
const plainAsterisk = new RegExp(plainAsterisks, 'uy');

const asText: Extension = {
  text: {
    [asterisk]: {
      tokenize(effects, ok, nok) {
        const start = this.now();
        const line = {
          start: { ...start, _bufferIndex: 0 },
          end: { ...start, _index: start._index + 1, _bufferIndex: 0 },
        };
        plainAsterisk.lastIndex = start._bufferIndex;
        if (!plainAsterisk.test(this.sliceSerialize(line))) return nok;
        return (sign) => {
          effects.enter('data');
          effects.consume(sign);
          effects.exit('data');
          return ok;
        };
      },
    },
  },
};

/** Reads asterisks as text if they match `plainAsterisks`. */
export function plainAsterisksPlugin(this: Processor): void {
  const data = this.data();
  data.micromarkExtensions = [...(data.micromarkExtensions ?? []), asText];
}
