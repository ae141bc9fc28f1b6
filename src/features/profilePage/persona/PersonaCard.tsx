/*
 * Lays out a persona as a card, with the greeting, title, sentence and tags on one side and the
 * picture on the other. The caller can replace the picture and add an action to the footer.
 */
import type { ReactNode } from 'react';
import type { Personality } from '#features/profile/persona/persona.ts';
import { useTranslation } from '#i18n/texts.ts';
import { PersonaImage } from './PersonaImage.tsx';
import { PersonaTags } from './PersonaTags.tsx';
import './personaCard.css';

interface PersonaCardProps {
  personality: Personality;
  /**
   * If this is empty, the greeting uses a translated general word instead.
   */
  nickname: string;
  /** Shown instead of the persona's usual image. */
  image?: ReactNode;
  /**
   * Reaches the section as `data-tone`, and the attribute is left out without a value.
   */
  tone?: string;
  action?: ReactNode;
}

export function PersonaCard({ personality, nickname, image, tone, action }: PersonaCardProps) {
  const { t } = useTranslation();
  // The code and the image key are needed only for the usual image, so they have no effect when
  // `image` is given.
  const { code, title, sentence, tags, image_key } = personality;
  return (
    <section className="vl-persona-card" data-tone={tone}>
      <div className="vl-persona-card__words">
        <p aria-hidden>{t('profileCold.hey', { name: nickname || t('profileCold.friend') })}</p>
        <p className="vl-persona-card__eyebrow">{t('profileCold.youAre')}</p>
        <h2>{title}</h2>
        <p className="vl-persona-card__sentence">{sentence}</p>
        <PersonaTags tags={tags} />
        <footer>
          <p className="text-muted">{t('profileCold.personaNote')}</p>
          {action}
        </footer>
      </div>
      <div className="vl-persona-card__picture">
        {image ?? <PersonaImage imageKey={image_key} code={code} />}
      </div>
    </section>
  );
}
