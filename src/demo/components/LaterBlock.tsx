import '#base/unbuilt.ts';
import { useTranslation } from '#texts/texts.ts';

/** Holds the place of a part of the page whose components are still to come. */
export function LaterBlock({ id, title }: { id: string; title: string }) {
  const { t } = useTranslation();
  return (
    <section id={id} aria-labelledby={`${id}-heading`} className="scroll-mt-6">
      <h3 id={`${id}-heading`} lang="zh-CN" className="text-base font-semibold">
        {title}
      </h3>
      <p className="text-muted">{t('notBuilt.hint')}</p>
    </section>
  );
}
