/*
 * Shows a star button that marks a moment as a favourite and keeps the mark in a stored record per
 * moment. A click updates the component, the record and the analytics, then shows a toast. Changes
 * from other windows arrive through the `storage` event.
 */
import { useEffect, useState } from 'react';
import { useTranslation } from '#texts/texts.ts';
import { recordSummaryFavorite } from '#transport/telemetry/behaviorAnalytics.ts';
import { cn } from '#ui/base/cn.ts';
import { StarIcon } from '#ui/icons/icons.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { DetailToggle } from './DetailToggle.tsx';
import { isRecord } from '#base/isRecord.ts';
import { storedRecord } from '#base/stored.ts';

/** Whether a moment is a favourite on this device. */
const momentReaction = (momentId: number) =>
  storedRecord(`vorlane.moment_reaction.${momentId}`, (stored) => ({
    fav: isRecord(stored) && stored.fav === true,
  }));

export function FavoriteToggle({ momentId }: { momentId: number }) {
  const { t } = useTranslation();
  const show = useToast();
  const [favorite, setFavorite] = useState(() => momentReaction(momentId).read().fav);
  // Set by a click only. A moment that is already a favourite on mounting gets the filled star,
  // but not the `vl-detail-star` class.
  const [turnedOn, setTurnedOn] = useState(false);
  useEffect(() => {
    // Another window may change it, too.
    const follow = () => setFavorite(momentReaction(momentId).read().fav);
    // Browsers send this event only to the other windows, so `flip` has to set the state of its
    // own window itself.
    window.addEventListener('storage', follow);
    return () => window.removeEventListener('storage', follow);
  }, [momentId]);
  function flip() {
    const fav = !favorite;
    setFavorite(fav);
    setTurnedOn(fav);
    momentReaction(momentId).write({ fav });
    recordSummaryFavorite(momentId, fav);
    show(t(fav ? 'detail.favAdded' : 'detail.favRemoved'), 'success');
  }
  return (
    <DetailToggle label={t('detail.favorite')} pressed={favorite} onClick={flip}>
      <StarIcon
        size={18}
        className={cn(favorite && 'fill-current text-warn', turnedOn && 'vl-detail-star')}
      />
    </DetailToggle>
  );
}
