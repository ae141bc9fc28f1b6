import { dirname, join, relative, sep } from 'node:path';

/** The folders of the client in their order. Each folder may import only from itself and from those before it. */
const layers = 'base i18n hosts transport routing ui models features shell demo app'.split(' ');

/** The features in their order. Each feature may import only from itself and from those before it. */
const features = [
  'summary account skins profile people updates growth feedback',
  'microphone recorderState speakers continuity realtime upload',
  'schedules announcements personal sharing dictation projects knowledge moments',
  'recording broadcast live conference organizer assistant',
  'profilePage projectPages home sharePage site settings onboarding admin',
].flatMap((line) => line.split(' '));
const source = join(import.meta.dirname, '../../src');

/** Returns the position of a file's folder in `layers`, and the position of its feature in `features`. */
function placeOf(path) {
  const [layer, feature] = relative(source, path).split(sep);
  const isFeature = layer === 'features';
  return {
    name: isFeature ? feature : layer,
    layer: layers.indexOf(layer),
    order: isFeature ? features.indexOf(feature) : 0,
  };
}

const importsUpward = {
  create(context) {
    const from = placeOf(context.filename);
    if (from.layer < 0) return {};
    const check = ({ source: imported }) => {
      const address = imported?.value;
      if (typeof address !== 'string' || !/^[.#]/.test(address)) return;
      const path = address.startsWith('#')
        ? join(source, address.slice(1))
        : join(dirname(context.filename), address);
      const to = placeOf(path);
      if (to.layer < from.layer || (to.layer === from.layer && to.order <= from.order)) return;
      const message = `${from.name} comes before ${to.name}, so it can't import from there. Let ${to.name} register what ${from.name} needs.`;
      context.report({ node: imported, message });
    };
    return {
      ImportDeclaration: check,
      ImportExpression: check,
      ExportNamedDeclaration: check,
      ExportAllDeclaration: check,
    };
  },
};

export default { meta: { name: 'house' }, rules: { 'imports-upward': importsUpward } };
