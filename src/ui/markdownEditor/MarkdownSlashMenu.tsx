/*
 * Offers block types while the caret is behind a "/" at the start of a paragraph. The state of the
 * editor decides whether there is a command: `slashCommandAt` derives it from the selection, and
 * its query filters the choices. The component adds just what the document can't tell, namely
 * which choice is active and whether the user dismissed the menu. The focus stays in the editor,
 * so a plugin passes its keys to `takeKey`, and applying a choice deletes the typed command in the
 * same chain.
 */
import type { Editor } from '@tiptap/core';
import { Plugin, PluginKey, type EditorState, TextSelection } from '@tiptap/pm/state';
import { useEditorState } from '@tiptap/react';
import { FloatingMenu } from '@tiptap/react/menus';
import { useEffect, useEffectEvent, useLayoutEffect, useState } from 'react';
import { normalizeSearchText } from '#i18n/normalizeSearchText.ts';
import { useTranslation } from '#i18n/texts.ts';
import { isComposing } from '#ui/environment/isComposing.ts';
import { bringIntoView } from '#ui/geometry/bringIntoView.ts';
import { type BlockChoice, blockChoices } from './blockChoices.ts';

/** A "/" at the beginning of a paragraph, and the text after it that filters the menu. */
interface SlashCommand {
  query: string;
  /**
   * The range covers the slash and the query, from the start of the paragraph's text to the caret.
   * For `/he` at the start of a document it is 1 to 4.
   */
  from: number;
  to: number;
}

const longestQuery = 24;
const command = /^[/／]([^\s/／]*)$/;

function slashCommandAt({ selection }: EditorState): SlashCommand | undefined {
  const { $from, empty } = selection;
  const { parent, parentOffset, pos } = $from;
  if (!empty || !(selection instanceof TextSelection) || parent.type.name !== 'paragraph')
    return undefined;
  // The added 1 is for the slash. This check also avoids reading a long paragraph after each key.
  if (parentOffset > longestQuery + 1) return undefined;
  // The replacement character stands for content without text, such as a picture in the line.
  // Without it, a slash behind a picture would seem to be at the beginning.
  const [, query] = command.exec(parent.textBetween(0, parentOffset, '', '\ufffc')) ?? [];
  return query === undefined ? undefined : { query, from: $from.start(), to: pos };
}

const menuKey = 'vlSlashMenu';
const edge = { padding: 8 };
const placement = { placement: 'bottom-start', offset: 6, flip: edge, shift: edge } as const;

const commandIn = (editor: Editor): SlashCommand | undefined =>
  editor.isEditable ? slashCommandAt(editor.state) : undefined;

/**
 * Decides about the floating container alone. A dismissed menu or one without matches can still
 * pass here, and `open` then keeps the list out of it.
 */
const shouldShow = ({ editor }: { editor: Editor }) =>
  !editor.isDestroyed && editor.view.hasFocus() && commandIn(editor) !== undefined;

/** A menu of block types that opens when the user types "/" at the beginning of a paragraph. */
export function MarkdownSlashMenu({ editor }: { editor: Editor }) {
  const { t } = useTranslation();
  const command = useEditorState({ editor, selector: () => commandIn(editor) });
  // Holds the start position of the dismissed command, so further typing in the same command
  // doesn't reopen the menu.
  const [dismissed, setDismissed] = useState<number>();
  const [chosen, setChosen] = useState({ query: '', index: 0 });
  // Once the command is gone, the dismissal is forgotten, so a new slash at the same position
  // opens the menu again.
  if (!command && dismissed !== undefined) setDismissed(undefined);

  const query = command?.query ?? '';
  const normalizedQuery = normalizeSearchText(query);
  const choices = blockChoices.filter(
    ({ key, label }) =>
      key.includes(normalizedQuery) || normalizeSearchText(t(label)).includes(normalizedQuery),
  );
  const open = command !== undefined && command.from !== dismissed && choices.length > 0;
  // The index belongs to the query for which it was chosen. After another key the list may differ,
  // so the first choice becomes active again.
  const active = chosen.query === query ? chosen.index : 0;

  const choose = (index: number) => setChosen({ query, index });
  const run = ({ apply }: BlockChoice) =>
    command && apply(editor.chain().focus().deleteRange(command)).run();

  // The plugin is registered once per editor, but this effect event sees the values of the latest
  // render, such as the current choices.
  const takeKey = useEffectEvent((event: KeyboardEvent): boolean => {
    // Returning false passes the key on to the editor. While text is being composed, Enter and the
    // arrows belong to the input method.
    if (!open || isComposing(event)) return false;
    const { length } = choices;
    // Both directions wrap around. Adding `length` avoids a negative remainder: with 10 choices,
    // going up from 0 gives (0 + 10 - 1) % 10 = 9.
    if (event.key === 'ArrowDown') choose((active + 1) % length);
    else if (event.key === 'ArrowUp') choose((active + length - 1) % length);
    else if (event.key === 'Enter' || event.key === 'Tab') run(choices[active] ?? choices[0]!);
    else if (event.key === 'Escape') setDismissed(command.from);
    else return false;
    return true;
  });
  useEffect(() => {
    const key = new PluginKey('vlSlashKeys');
    const handleKeyDown = (_view: unknown, event: KeyboardEvent) => takeKey(event);
    // Put this plugin first, so that no other plugin handles the keys of the open menu.
    editor.registerPlugin(new Plugin({ key, props: { handleKeyDown } }), (plugin, others) => [
      plugin,
      ...others,
    ]);
    return () => {
      if (!editor.isDestroyed) editor.unregisterPlugin(key);
    };
  }, [editor]);

  // The editor positions the menu before its items are rendered, so update the position when the items have changed.
  const { length } = choices;
  useLayoutEffect(() => {
    // The transaction changes nothing in the document. It carries a message under the key of the
    // floating menu, which then measures its content again.
    if (open) editor.view.dispatch(editor.state.tr.setMeta(menuKey, 'updatePosition'));
  }, [editor, open, length]);

  return (
    <FloatingMenu
      editor={editor}
      pluginKey={menuKey}
      className="vl-u2-md-menu"
      data-open={open || undefined}
      shouldShow={shouldShow}
      options={placement}
    >
      {open && (
        <div
          role="listbox"
          aria-label={t('ui2.editor.insertBlock')}
          className="vl-u2-md-menu__list"
        >
          {choices.map((choice, index) => (
            <button
              key={choice.key}
              type="button"
              role="option"
              aria-selected={index === active}
              tabIndex={-1}
              ref={index === active ? bringIntoView : undefined}
              className="vl-u2-md-menu__item"
              onPointerMove={() => choose(index)}
              onMouseDown={(event) => event.preventDefault()}
              onClick={() => run(choice)}
            >
              <choice.icon size={16} aria-hidden />
              {t(choice.label)}
              {choice.shortcut && <kbd>{choice.shortcut}</kbd>}
            </button>
          ))}
        </div>
      )}
    </FloatingMenu>
  );
}
