/*
 * Describes formatting buttons as data, so that one piece of code can draw and run them all. Each
 * entry reads its pressed state from the editor and adds its command to a chain that the caller
 * has started. Nothing changes until the caller calls `run()` on the returned chain.
 */
import type { ChainedCommands, Editor } from '@tiptap/core';
import type { TextKey } from '#i18n/keys.ts';
import {
  BoldIcon,
  CodeIcon,
  HeadingIcon,
  type IconComponent,
  ItalicIcon,
  StrikethroughIcon,
  TextQuoteIcon,
} from '#ui/icons/icons.ts';

export interface FormatButton {
  label: TextKey;
  icon: IconComponent;
  isActive: (editor: Editor) => boolean;
  toggle: (chain: ChainedCommands) => ChainedCommands;
}

/** Buttons that change the type of the selected blocks. */
export const blockButtons: FormatButton[] = [
  {
    label: 'conference.editor.heading',
    icon: HeadingIcon,
    // Has to name the same level as the toggle. In a level 3 heading the button is inactive, and a
    // press makes it level 2.
    isActive: (editor) => editor.isActive('heading', { level: 2 }),
    toggle: (chain) => chain.toggleHeading({ level: 2 }),
  },
  {
    label: 'conference.editor.quote',
    icon: TextQuoteIcon,
    isActive: (editor) => editor.isActive('blockquote'),
    toggle: (chain) => chain.toggleBlockquote(),
  },
];

/**
 * Buttons that change the selected characters, or the text typed next if nothing is selected.
 */
export const markButtons: FormatButton[] = [
  {
    label: 'conference.editor.bold',
    icon: BoldIcon,
    isActive: (editor) => editor.isActive('bold'),
    toggle: (chain) => chain.toggleBold(),
  },
  {
    label: 'conference.editor.italic',
    icon: ItalicIcon,
    isActive: (editor) => editor.isActive('italic'),
    toggle: (chain) => chain.toggleItalic(),
  },
  {
    label: 'ui2.editor.strike',
    icon: StrikethroughIcon,
    isActive: (editor) => editor.isActive('strike'),
    toggle: (chain) => chain.toggleStrike(),
  },
  {
    label: 'ui2.editor.inlineCode',
    icon: CodeIcon,
    isActive: (editor) => editor.isActive('code'),
    toggle: (chain) => chain.toggleCode(),
  },
];
