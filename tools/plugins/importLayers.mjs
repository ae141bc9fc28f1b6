import { dirname, join, relative, sep } from 'node:path';

/** The folders of the client from the ground up: each imports only from itself and from those before it. */
const floors = 'base i18n hosts transport routing ui models features shell demo app'.split(' ');

/** The features in their order, a line for each kind: each imports only from those before it. */
const features = [
  'summary account skins profile people updates growth feedback',
  'microphone recorderState speakers continuity realtime upload',
  'schedules announcements personal sharing dictation projects knowledge moments',
  'recording broadcast live conference organizer assistant',
  'profilePage projectPages home sharePage site settings onboarding admin',
].flatMap((line) => line.split(' '));
const source = join(import.meta.dirname, '../../src');

/** Where a file stands: its floor, and among the features its place in their order. */
function placeOf(path) {
  const [floor, feature] = relative(source, path).split(sep);
  const isFeature = floor === 'features';
  return {
    name: isFeature ? feature : floor,
    floor: floors.indexOf(floor),
    order: isFeature ? features.indexOf(feature) : 0,
  };
}

const importsUpward = {
  create(context) {
    const from = placeOf(context.filename);
    if (from.floor < 0) return {};
    const check = ({ source: imported }) => {
      const address = imported?.value;
      if (typeof address !== 'string' || !/^[.#]/.test(address)) return;
      const path = address.startsWith('#')
        ? join(source, address.slice(1))
        : join(dirname(context.filename), address);
      const to = placeOf(path);
      if (to.floor < from.floor || (to.floor === from.floor && to.order <= from.order)) return;
      const message = `${from.name} stands below ${to.name}: let the upper one register what this one must know.`;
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
