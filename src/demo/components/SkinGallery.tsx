/*
 * Renders one preview panel for each skin and lets a single pair of tabs set the wanted appearance
 * for all of them. Each panel settles on an appearance that its skin supports, opens its own skin
 * context and loads its drawings after mounting. The sample controls are therefore visible at
 * once, and the drawings follow when all their parts have arrived.
 */
import { useEffect, useState } from 'react';
import { loadStyleArt } from '#features/skins/art.ts';
import { getSkin } from '#features/skins/catalog.ts';
import { skinIds, type SkinId } from '#features/skins/ids.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { Notice } from '#ui/base/Notice.tsx';
import { SegmentedTabs } from '#ui/form/SegmentedTabs.tsx';
import { TextField } from '#ui/form/TextField.tsx';
import {
  noSlots,
  SkinContext,
  type ResolvedAppearance,
  type SlotMap,
} from '#ui/palette/skinContext.ts';
import { SkinSlotOverrides } from '#ui/palette/SkinSlotOverrides.tsx';
import { pauseWhileHidden } from './pauseWhileHidden.ts';
import { SkinDrawings } from './SkinDrawings.tsx';
import { Specimens } from './Specimens.tsx';

/**
 * The order matters when two categories fill the same slot: the later one wins in the merge.
 */
const drawnStyles = ['player', 'glyph', 'nav', 'companion'] as const;

/** Returns the drawings that only the whole skin uses, and the drawings that themes can use one by one. */
async function loadDrawings(id: SkinId): Promise<SlotMap[]> {
  // `Promise.all` keeps the order of its input, so the first result belongs to the whole skin and
  // the rest to the categories. If one load fails, the entire call rejects and no drawings are
  // returned.
  const [whole, ...styles] = await Promise.all([
    getSkin(id).loadSlots(),
    ...drawnStyles.map((category) => loadStyleArt(id, category)),
  ]);
  // Merging into a new object leaves the loaded maps unchanged. The result has two entries, and
  // the panel renders the drawings once for each.
  return [whole, Object.assign({}, ...styles)];
}

function SkinPanel({ id, wanted }: { id: SkinId; wanted: ResolvedAppearance }) {
  const { t } = useTranslation();
  const { labelKey, descKey, appearances } = getSkin(id);
  // A skin without the wanted appearance shows its first one: with only 'dark' available, a wish
  // for 'light' still gives 'dark'. The list must not be empty, as the assertion hides that case
  // from the type checker.
  const appearance = appearances.includes(wanted) ? wanted : appearances[0]!;
  const [drawings, setDrawings] = useState<SlotMap[]>([]);
  useEffect(() => {
    // A failure is logged and leaves the list empty, so the panel keeps its controls. Changing the
    // appearance doesn't load again, because the effect depends on the id alone.
    loadDrawings(id).then(setDrawings, console.error);
  }, [id]);

  // The context starts without slots, and each set of drawings then gets its own map from
  // `SkinSlotOverrides`.
  return (
    <SkinContext value={{ skinId: id, appearance, slots: noSlots }}>
      <article
        ref={pauseWhileHidden}
        data-skin-preview={id}
        data-appearance={appearance}
        className="grid content-start gap-4 rounded-lg border border-line bg-bg p-4 font-sans text-sm text-ink"
      >
        <header>
          <h4 className="font-display text-lg font-semibold">{t(labelKey)}</h4>
          <p className="text-muted">{t(descKey)}</p>
        </header>
        <Notice tone="accent">{t('ui2.sectionHint')}</Notice>
        <TextField label={t('login.username')} placeholder={t('login.usernamePlaceholder')} />
        <div className="flex flex-wrap gap-2">
          <Button size="sm">{t('common.save')}</Button>
          <Button size="sm" variant="secondary">
            {t('common.cancel')}
          </Button>
          <Button size="sm" variant="danger">
            {t('common.delete')}
          </Button>
        </div>
        {drawings.map((slots, index) => (
          <SkinSlotOverrides key={index} slots={slots}>
            <SkinDrawings />
          </SkinSlotOverrides>
        ))}
      </article>
    </SkinContext>
  );
}

/** Shows the same controls in every skin, side by side. */
export function SkinGallery() {
  const { t } = useTranslation();
  const [appearance, setAppearance] = useState<ResolvedAppearance>('light');
  return (
    <Specimens name="data-skin-preview" column="17rem">
      <SegmentedTabs
        label={t('ui2.displayMode')}
        value={appearance}
        onChange={setAppearance}
        tabs={[
          { value: 'light', label: t('skin.appearance_light') },
          { value: 'dark', label: t('skin.appearance_dark') },
        ]}
        className="col-span-full w-60 max-w-full"
      />
      {skinIds.map((id) => (
        <SkinPanel key={id} id={id} wanted={appearance} />
      ))}
    </Specimens>
  );
}
