/*
 * Shows tags as a list with a hash sign before each, or nothing if there are none.
 */
import { useTranslation } from '#i18n/texts.ts';
import './personaCard.css';

interface PersonaTagsProps {
  /**
   * The tags must be unique, because each one is its own key.
   */
  tags: readonly string[];
  label?: string;
}

export function PersonaTags({ tags, label }: PersonaTagsProps) {
  const { t } = useTranslation();
  if (tags.length === 0) return null;
  return (
    <ul className="vl-persona-tags" aria-label={label ?? t('profileCold.previewEyebrow')}>
      {tags.map((tag) => (
        <li key={tag}>#{tag}</li>
      ))}
    </ul>
  );
}
