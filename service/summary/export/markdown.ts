import type { Block } from './blocks.ts';

const marks = { title: '# ', heading: '## ', item: '- ', line: '' };

export const inMarkdown = (blocks: Block[]) =>
  blocks
    .map(({ kind, text, depth, speaker }, index) => {
      const isNextItem = kind === 'item' && blocks[index - 1]?.kind === 'item';
      const before = index === 0 ? '' : isNextItem ? '\n' : '\n\n';
      const name = speaker ? `**${speaker}:** ` : '';
      return `${before}${'  '.repeat(depth)}${marks[kind]}${name}${text}`;
    })
    .join('');
