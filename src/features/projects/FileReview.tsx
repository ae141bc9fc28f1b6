import '#base/unbuilt.ts';
import type { ReviewedFile } from './records.ts';
import { useTranslation } from '#texts/texts.ts';

/** A file of a project, from its copy in the cloud or from the folder on this computer. */
export function FileReview({ item }: { item: ReviewedFile }) {
  const { t } = useTranslation();
  return (
    <div className="flex flex-col gap-1 p-5">
      <h2 className="font-semibold wrap-anywhere">{item.path}</h2>
      <p className="text-muted">{t('notBuilt.hint')}</p>
    </div>
  );
}
