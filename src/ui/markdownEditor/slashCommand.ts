import { type EditorState, TextSelection } from '@tiptap/pm/state';

/** A "/" at the beginning of a paragraph, and what was typed after it to choose a block. */
export interface SlashCommand {
  query: string;
  from: number;
  to: number;
}

const longestQuery = 24;
const command = /^\/([^\s/]*)$/;

export function slashCommandAt({ selection }: EditorState): SlashCommand | undefined {
  const { $from, empty } = selection;
  const { parent, parentOffset, pos } = $from;
  if (!empty || !(selection instanceof TextSelection) || parent.type.name !== 'paragraph')
    return undefined;
  if (parentOffset > longestQuery + 1) return undefined;
  const [, query] = command.exec(parent.textBetween(0, parentOffset, '', '\ufffc')) ?? [];
  return query === undefined ? undefined : { query, from: $from.start(), to: pos };
}
