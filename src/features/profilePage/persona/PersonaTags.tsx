import { useTranslation } from '#texts/texts.ts';
import './personaCard.css';

export function PersonaTags({ tags }: { tags: readonly string[] }) {
  const { t } = useTranslation();
  if (tags.length === 0) return null;
  return (
    <ul className="vl-persona-tags" aria-label={t('profileCold.previewEyebrow')}>
      {tags.map((tag) => (
        <li key={tag}>#{tag}</li>
      ))}
    </ul>
  );
}
