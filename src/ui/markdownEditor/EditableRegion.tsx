import type { KeyboardEvent, MouseEvent, ReactNode } from 'react';
import { cn } from '#ui/base/cn.ts';
import { isComposing } from '#ui/environment/isComposing.ts';
import { useUnsavedTextToast } from '#ui/saving/useUnsavedTextToast.tsx';
import { type CaretTarget, caretTargetFromPoint } from './caretTarget.ts';
import './editableRegion.css';
import { openWithKeyboard } from './keyboardHold.ts';

const interactive =
  'a, button, input, textarea, select, label, summary, [role="button"], [role="checkbox"], [data-no-edit]';

interface EditableRegionProps {
  /** Called when the user starts to edit. `target` is undefined if the user pressed Enter instead of clicking. */
  onEdit?: (target?: CaretTarget) => void;
  /** Called when the user may be about to edit, so that the editor can be loaded in advance. */
  onIntent?: () => void;
  /** Accessible name of the text. With a name, the text can have the focus, and Enter starts the editing. */
  label?: string;
  className?: string;
  children: ReactNode;
}

function isSelectingIn(region: Element): boolean {
  const selection = document.getSelection();
  return selection !== null && !selection.isCollapsed && region.contains(selection.anchorNode);
}

/** A text that the user can edit by clicking into it. */
export function EditableRegion({
  onEdit,
  onIntent,
  label,
  className,
  children,
}: EditableRegionProps) {
  const keepWords = useUnsavedTextToast();
  function editAtClick(event: MouseEvent<HTMLDivElement>) {
    const { currentTarget: region, clientX, clientY } = event;
    const clicked = event.target as Element;
    const isMeant = event.button === 0 && !event.defaultPrevented && !clicked.closest(interactive);
    const hasModifier = event.metaKey || event.ctrlKey || event.shiftKey || event.altKey;
    // The first click of a double click has already started the editing, although the code may still be loading.
    const isSelecting = event.detail < 2 && isSelectingIn(region);
    if (!onEdit || !isMeant || hasModifier || isSelecting) return;
    const target = caretTargetFromPoint(region, clientX, clientY, clicked);
    openWithKeyboard(clientY, () => onEdit(target), keepWords);
  }

  function editByKey(event: KeyboardEvent<HTMLDivElement>) {
    const { key, target, currentTarget, nativeEvent } = event;
    if (!onEdit || key !== 'Enter' || target !== currentTarget || isComposing(nativeEvent)) return;
    event.preventDefault();
    openWithKeyboard(currentTarget.getBoundingClientRect().top, () => onEdit(), keepWords);
  }

  const reachable = label && {
    'data-edit-text': '',
    'aria-label': label,
    role: 'group',
    tabIndex: 0,
    onKeyDown: editByKey,
  };
  return (
    // oxlint-disable-next-line jsx-a11y/click-events-have-key-events, jsx-a11y/no-static-element-interactions -- with a label it has both
    <div
      className={cn('vl-u2-editable', className)}
      onClick={editAtClick}
      onPointerEnter={onIntent}
      onTouchStart={onIntent}
      onFocus={onIntent}
      {...reachable}
    >
      {children}
    </div>
  );
}
