import type { Editor } from '@tiptap/core';
import { NodeSelection } from '@tiptap/pm/state';
import { useEditorState } from '@tiptap/react';
import { BubbleMenu } from '@tiptap/react/menus';
import { type KeyboardEvent, useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { useMediaQuery } from '#ui/environment/mediaQuery.ts';
import { LinkIcon } from '#ui/icons/icons.ts';
import type { InlineMode } from './editorExtensions.ts';
import { blockButtons, type FormatButton, markButtons } from './formatButtons.ts';
import { MarkdownLinkForm } from './MarkdownLinkForm.tsx';

/** Returns the part of the page that isn't covered by the keyboard of a touch device. */
function visibleEdge() {
  const {
    offsetLeft: x,
    offsetTop: y,
    width,
    height,
  } = window.visualViewport ?? {
    offsetLeft: 0,
    offsetTop: 0,
    width: window.innerWidth,
    height: window.innerHeight,
  };
  return { padding: 12, rootBoundary: { x, y, width, height } };
}

// On touch devices, the toolbar is below the selection, because the system shows its own menu above.
const belowFinger = {
  placement: 'bottom',
  offset: 10,
  flip: visibleEdge,
  shift: visibleEdge,
} as const;
const edge = { padding: 8 };
const aboveText = { placement: 'top', offset: 8, flip: edge, shift: edge } as const;

interface Shown {
  editor: Editor;
  element: HTMLElement;
  from: number;
  to: number;
}

function shouldShow({ editor, element, from, to }: Shown): boolean {
  // This function is called with a delay, so the editor may have been destroyed.
  if (editor.isDestroyed) return false;
  const { selection, doc } = editor.state;
  if (!editor.isEditable || selection.empty || selection instanceof NodeSelection) return false;
  if (!editor.view.hasFocus() && !element.contains(document.activeElement)) return false;
  return doc.textBetween(from, to, ' ').trim() !== '' && !editor.isActive('codeBlock');
}

const keepFocus = (event: { preventDefault(): void }) => event.preventDefault();

const FormatButtons = ({ editor, buttons }: { editor: Editor; buttons: FormatButton[] }) => {
  const { t } = useTranslation();
  const pressed = useEditorState({
    editor,
    selector: () => buttons.map(({ isActive }) => isActive(editor)),
  });
  return buttons.map(({ label, icon: Icon, toggle }, index) => (
    <IconButton
      key={label}
      className="vl-u2-md-bubble__key"
      aria-label={t(label)}
      aria-pressed={pressed[index]}
      onMouseDown={keepFocus}
      onClick={() => toggle(editor.chain().focus()).run()}
    >
      <Icon size={16} />
    </IconButton>
  ));
};

/** A toolbar that formats the selected text. */
export function MarkdownBubbleToolbar({ editor, inline }: { editor: Editor; inline?: InlineMode }) {
  const { t } = useTranslation();
  const isTouch = useMediaQuery('(pointer: coarse)');
  const { range, isLink } = useEditorState({
    editor,
    selector: () => ({
      range: `${editor.state.selection.from}-${editor.state.selection.to}`,
      isLink: editor.isActive('link'),
    }),
  });
  /** The selection for which the link form is open. If the selection changes, the form closes. */
  const [linking, setLinking] = useState<string>();
  if (linking !== undefined && linking !== range) setLinking(undefined);

  function closeForm({ nativeEvent }: KeyboardEvent) {
    if (nativeEvent.key !== 'Escape') return;
    nativeEvent.stopPropagation();
    setLinking(undefined);
    editor.commands.focus();
  }

  function endLinking() {
    setLinking(undefined);
    // Put the caret behind the link. If the linked words stayed selected, the next key would replace them.
    editor.commands.focus(editor.state.selection.to);
  }

  return (
    <BubbleMenu
      editor={editor}
      pluginKey="vlBubbleMenu"
      className="vl-u2-md-bubble"
      role="toolbar"
      aria-label={t('conference.editor.formatting')}
      updateDelay={120}
      shouldShow={shouldShow}
      options={isTouch ? belowFinger : aboveText}
      onKeyDown={closeForm}
    >
      {linking === undefined ? (
        <>
          {!inline && (
            <>
              <FormatButtons editor={editor} buttons={blockButtons} />
              <hr aria-orientation="vertical" />
            </>
          )}
          <FormatButtons editor={editor} buttons={markButtons} />
          <IconButton
            className="vl-u2-md-bubble__key"
            aria-label={t('conference.editor.link')}
            aria-pressed={isLink}
            onMouseDown={keepFocus}
            onClick={() => setLinking(range)}
          >
            <LinkIcon size={16} />
          </IconButton>
        </>
      ) : (
        <MarkdownLinkForm editor={editor} onDone={endLinking} />
      )}
    </BubbleMenu>
  );
}
