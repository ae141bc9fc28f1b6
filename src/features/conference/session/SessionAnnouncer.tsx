import { useTranslation } from '#texts/texts.ts';
import { useNews } from '#ui/environment/useNews.ts';

/** Tells screen readers that the broadcast they wait for begins, and that it is over. */
export function SessionAnnouncer({ streaming }: { streaming: boolean }) {
  const { t } = useTranslation();
  const news = useNews(t(`conference.phase.${streaming ? 'begun' : 'ended'}`));
  return <output className="sr-only">{news}</output>;
}
