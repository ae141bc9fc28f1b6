import { useEffect, useState } from 'react';
import { getSkin } from '#features/skins/catalog.ts';
import { skinIds, type SkinId } from '#features/skins/ids.ts';
import { loadSkinSheet } from '#features/skins/skinSheet.ts';
import { SkinSlot } from '#ui/slots/SkinSlot.tsx';
import { Button } from '#ui/base/Button.tsx';
import { Notice } from '#ui/base/Notice.tsx';
import { SegmentedTabs } from '#ui/form/SegmentedTabs.tsx';
import { TextField } from '#ui/form/TextField.tsx';
import { useTranslation } from '#texts/texts.ts';
import { noSlots, SkinContext, type ResolvedAppearance } from '#ui/palette/skinContext.ts';
import { Specimens } from './Specimens.tsx';

const navItems = ['record', 'timeline', 'chat', 'profile'] as const;

/** What a skin draws itself; nothing where it leaves the place to the interface. */
const SkinDrawings = () => (
  <div className="flex flex-wrap items-center gap-3 empty:hidden">
    <SkinSlot name="brand.mark" size={32} />
    <SkinSlot name="record.button" state="idle" />
    <SkinSlot name="record.button" state="recording" />
    <SkinSlot name="record.processing" size={40} />
    <SkinSlot name="player.toggle" playing={false} />
    <SkinSlot name="icon.mic" size={24} />
    {navItems.map((item) => (
      <SkinSlot
        key={item}
        name="nav.icon"
        item={item}
        active={item === 'record'}
        variant="sidebar"
        recording={false}
      />
    ))}
    <SkinSlot name="chat.assistant.avatar" size={40} speaking={false} />
    <SkinSlot name="empty.generic" size={64} />
    <SkinSlot name="empty.chat" size={64} />
    <SkinSlot name="empty.timeline" size={64} />
    <SkinSlot name="empty.profile" size={64} />
  </div>
);

function SkinPanel({ id, wanted }: { id: SkinId; wanted: ResolvedAppearance }) {
  const { t } = useTranslation();
  const { labelKey, descKey, appearances, loadSlots } = getSkin(id);
  const appearance = appearances.includes(wanted) ? wanted : appearances[0]!;
  const [slots, setSlots] = useState(noSlots);
  useEffect(() => {
    void Promise.all([loadSlots(), loadSkinSheet(id)]).then(([drawn]) => setSlots(drawn));
  }, [id, loadSlots]);

  return (
    <SkinContext value={{ skinId: id, appearance, slots }}>
      <article
        data-skin-preview={id}
        data-appearance={appearance}
        className="grid content-start gap-4 rounded-lg border border-line bg-bg p-4 font-sans text-sm text-ink"
      >
        <header>
          <h4 className="font-display text-lg font-semibold">{t(labelKey)}</h4>
          <p className="text-muted">{t(descKey)}</p>
        </header>
        <SkinDrawings />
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
      </article>
    </SkinContext>
  );
}

/** The same controls in every skin, side by side. */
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
        className="col-span-full w-60"
      />
      {skinIds.map((id) => (
        <SkinPanel key={id} id={id} wanted={appearance} />
      ))}
    </Specimens>
  );
}
