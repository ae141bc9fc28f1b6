interface ExplainedProps {
  rows: readonly [term: string, explanation: string][];
}

/** Terms, each with what it means. */
export const Explained = ({ rows }: ExplainedProps) => (
  <table>
    <tbody>
      {rows.map(([term, explanation]) => (
        <tr key={term}>
          <th scope="row">{term}</th>
          <td>{explanation}</td>
        </tr>
      ))}
    </tbody>
  </table>
);
