import { memo, type RefObject } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import type { Moment } from '#models/moments/moment.ts';
import { TrashIcon } from '#ui/icons/icons.ts';
import { MomentRow } from './MomentRow.tsx';

export interface TimelineRowActions {
  onOpen: (moment: Moment) => void;
  onDelete: (moment: Moment) => void;
  toggle?: (momentId: number) => void;
}

interface TimelineRowProps {
  moment: Moment;
  title: string;
  selected: boolean;
  deletable: boolean;
  /** Whether the user is selecting several moments. */
  choosing: boolean;
  checked?: boolean;
  disabled?: boolean;
  protected?: boolean;
  /** The latest event handlers. They are in a ref, so that new handlers don't make the row render again. */
  actions: RefObject<TimelineRowActions>;
}

/** Renders a row of the timeline. The row renders again only if its own data has changed. */
export const TimelineRow = memo(function TimelineRow({
  moment,
  title,
  selected,
  deletable,
  choosing,
  checked = false,
  disabled = false,
  protected: isProtected,
  actions,
}: TimelineRowProps) {
  const { t } = useTranslation();
  const remove = () => actions.current.onDelete(moment);
  const deletion = {
    key: 'delete',
    label: t('common.delete'),
    icon: TrashIcon,
    danger: true,
    onSelect: remove,
  };
  return (
    <MomentRow
      moment={moment}
      title={title}
      titleOnly
      selected={selected}
      onOpen={() => actions.current.onOpen(moment)}
      onDelete={deletable ? remove : undefined}
      menuItems={deletable ? [deletion] : undefined}
      selection={
        choosing
          ? {
              checked,
              disabled,
              protected: isProtected,
              onToggle: () => actions.current.toggle?.(moment.id),
            }
          : undefined
      }
    />
  );
});
