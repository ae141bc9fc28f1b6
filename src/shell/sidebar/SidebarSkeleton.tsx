import { useTranslation } from '#i18n/texts.ts';

/** Widths in percent of a row. */
const textWidths = [58, 44, 66];

/** Shown while a list is loading. */
export function SidebarSkeleton() {
  const { t } = useTranslation();
  return (
    <output aria-busy aria-label={t('common.loading')} className="flex flex-col">
      {textWidths.map((width) => (
        <span key={width} className="flex h-8 items-center px-2 pointer-coarse:h-11">
          <span className="vl-skeleton h-2.5 rounded-full" style={{ width: `${width}%` }} />
        </span>
      ))}
    </output>
  );
}
