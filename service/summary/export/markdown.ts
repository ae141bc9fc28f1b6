import type { Block } from './blocks.ts';

const marks = { title: '# ', heading: '## ', item: '- ', line: '' };

/** What would be an element of a page for whoever shows the file as one. */
const element = /<(?!br\s*\/?>|https?:|mailto:)(?=[a-z/!?])/gi;

export const inMarkdown = (blocks: Block[]) =>
  blocks
    .map(({ kind, text, depth, speaker }, index) => {
      const isNextItem = kind === 'item' && blocks[index - 1]?.kind === 'item';
      const before = index === 0 ? '' : isNextItem ? '\n' : '\n\n';
      const name = speaker ? `**${speaker}:** ` : '';
      return `${before}${'  '.repeat(depth)}${marks[kind]}${name}${text.replaceAll(element, '&lt;')}`;
    })
    .join('');
