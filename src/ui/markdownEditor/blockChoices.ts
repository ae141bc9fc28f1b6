/*
 * Lists the blocks a user can choose, as data: each entry pairs a translation key and an icon with
 * a function that makes the block. The caller passes a Tiptap command chain to `apply`, which adds
 * one command and returns the chain. `shortcut` is only text here, and `apply` doesn't depend on
 * it.
 */
import type { ChainedCommands } from '@tiptap/core';
import type { TextKey } from '#i18n/keys.ts';
import {
  CodeXmlIcon,
  Heading1Icon,
  Heading2Icon,
  Heading3Icon,
  type IconComponent,
  ListIcon,
  ListOrderedIcon,
  ListTodoIcon,
  MinusIcon,
  PilcrowIcon,
  TextQuoteIcon,
} from '#ui/icons/icons.ts';

export interface BlockChoice {
  key: string;
  label: TextKey;
  icon: IconComponent;
  /** Text that creates the same block when the user types it. */
  shortcut?: string;
  /**
   * Nothing changes in the document until the caller calls `run()` on the returned chain, so
   * commands added before and after this one run in the same transaction.
   */
  apply: (chain: ChainedCommands) => ChainedCommands;
}

/** The block types in the menu that opens after a "/". */
export const blockChoices: BlockChoice[] = [
  {
    key: 'text',
    label: 'ui2.editor.blocks.text',
    icon: PilcrowIcon,
    // Has no `shortcut`, which is why that field is optional.
    apply: (chain) => chain.setParagraph(),
  },
  {
    key: 'h1',
    label: 'ui2.editor.blocks.h1',
    icon: Heading1Icon,
    shortcut: '#',
    apply: (chain) => chain.setHeading({ level: 1 }),
  },
  {
    key: 'h2',
    label: 'ui2.editor.blocks.h2',
    icon: Heading2Icon,
    shortcut: '##',
    apply: (chain) => chain.setHeading({ level: 2 }),
  },
  {
    key: 'h3',
    label: 'ui2.editor.blocks.h3',
    icon: Heading3Icon,
    shortcut: '###',
    apply: (chain) => chain.setHeading({ level: 3 }),
  },
  {
    key: 'bullet',
    label: 'ui2.editor.blocks.bullet',
    icon: ListIcon,
    shortcut: '-',
    // A toggle works both ways: in a block that is already a bullet list item, this choice takes
    // the item out of the list.
    apply: (chain) => chain.toggleBulletList(),
  },
  {
    key: 'ordered',
    label: 'ui2.editor.blocks.ordered',
    icon: ListOrderedIcon,
    shortcut: '1.',
    apply: (chain) => chain.toggleOrderedList(),
  },
  {
    key: 'task',
    label: 'ui2.editor.blocks.task',
    icon: ListTodoIcon,
    shortcut: '[ ]',
    apply: (chain) => chain.toggleTaskList(),
  },
  {
    key: 'quote',
    label: 'ui2.editor.blocks.quote',
    icon: TextQuoteIcon,
    shortcut: '>',
    apply: (chain) => chain.toggleBlockquote(),
  },
  {
    key: 'code',
    label: 'ui2.editor.blocks.code',
    icon: CodeXmlIcon,
    shortcut: '```',
    apply: (chain) => chain.toggleCodeBlock(),
  },
  {
    key: 'divider',
    label: 'ui2.editor.blocks.divider',
    icon: MinusIcon,
    shortcut: '---',
    // Inserts a new node, whereas the other choices change or wrap the current block.
    apply: (chain) => chain.setHorizontalRule(),
  },
];
