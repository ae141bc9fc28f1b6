/*
 * Renders the lines of a diff in their given order, one row each, with the old number, the new
 * number, a sign and the text. A removed line has no new number and an added one no old number, so
 * that cell stays blank.
 */
import type { DiffLine } from './diffLines.ts';
import { lineTones, numberCell, tableLook, textCell } from './diffLook.ts';

/**
 * Needs an entry for each kind of `DiffLine`.
 */
const markers = { added: '+', removed: '−', context: ' ' };

/** Both texts as one, with the removed lines still in it. */
export const UnifiedDiffTable = ({ lines }: { lines: DiffLine[] }) => (
  <table className={tableLook}>
    <colgroup>
      <col className="w-9" />
      <col className="w-9" />
      <col className="w-5" />
      <col />
    </colgroup>
    <tbody>
      {lines.map(({ kind, before, after, text }, index) => (
        <tr key={index} data-kind={kind} className={lineTones[kind]}>
          <td className={numberCell}>{before}</td>
          <td className={numberCell}>{after}</td>
          <td className="text-center align-top select-none" aria-hidden="true">
            {markers[kind]}
          </td>
          <td className={textCell}>{text}</td>
        </tr>
      ))}
    </tbody>
  </table>
);
