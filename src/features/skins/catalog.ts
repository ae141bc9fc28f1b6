/*
 * Builds one description per skin id, with its text keys, appearances and loaders, and looks it up
 * by id. Building the catalogue calls no loader, so drawings and texts wait until a skin needs
 * them.
 */
import type { TextKey } from '#i18n/keys.ts';
import type { SkinCopy } from '#i18n/tables.ts';
import type { ResolvedAppearance, SlotMap } from '#ui/palette/skinContext.ts';
import { loadSkinArt } from './art.ts';
import { skinIds, type SkinId } from './ids.ts';

export interface Skin {
  id: SkinId;
  labelKey: TextKey;
  descKey: TextKey;
  /** The appearances that the skin supports. If the preferred appearance is missing, the first one is used. */
  appearances: readonly ResolvedAppearance[];
  loadSlots: () => Promise<SlotMap>;
  loadCopy?: () => Promise<SkinCopy>;
}

/**
 * An id in this list gets `['light']`, so it stays light even if the user prefers dark.
 */
const lightOnly: readonly SkinId[] = ['doudou', 'holland'];

const loadDoudouCopy = () => import('./copy/doudou.ts').then(({ copy }) => copy);

const describeSkin = (id: SkinId): Skin => ({
  id,
  labelKey: `skin.${id}`,
  descKey: `skin.${id}Desc`,
  appearances: lightOnly.includes(id) ? ['light'] : ['light', 'dark'],
  loadSlots: () => loadSkinArt(id),
  loadCopy: id === 'doudou' ? loadDoudouCopy : undefined,
});

/**
 * `Object.fromEntries` forgets the exact keys. The cast restores them, and it holds because the
 * entries come from `skinIds`.
 */
export const skinCatalog = Object.fromEntries(skinIds.map((id) => [id, describeSkin(id)])) as {
  readonly [Id in SkinId]: Skin;
};

export const isSkinId = (value: unknown): value is SkinId => skinIds.includes(value as SkinId);

export function getSkin(id: SkinId): Skin {
  // A cast can bring in an unknown id, for which the lookup below would return undefined.
  if (!isSkinId(id)) throw new Error(`Unknown skin id: ${String(id)}`);
  return skinCatalog[id];
}
