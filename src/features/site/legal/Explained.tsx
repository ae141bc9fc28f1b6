interface ExplainedProps {
  rows: readonly [term: string, explanation: string][];
}

/** Shows a table of terms and their explanations. */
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
