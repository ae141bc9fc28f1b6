/** Styles of the document, as Typst code. The sizes are those of the Word document. */
export const paperStyles = `
#set par(leading: 0.75em, spacing: 1.1em)
#set list(indent: 0.3em, spacing: 0.8em)
#set enum(indent: 0.3em, spacing: 0.8em)
#show heading: set block(above: 1.6em, below: 0.9em, sticky: true)
#show heading.where(level: 1): set text(size: 20pt)
#show heading.where(level: 2): set text(size: 15pt)
#show heading.where(level: 3): set text(size: 12.5pt)
#show heading: set text(fill: black)
#show link: set text(fill: rgb("#0969DA"))
// A word that is longer than its line goes on in the next one, as in Word.
#let broken(letters, body) = {
  show regex("[\\p{Latin}\\p{Greek}\\p{Cyrillic}!-~]{" + str(letters) + ",}"): word => word.text.clusters().join(h(0.001pt))
  body
}
#show: broken.with(60)
#let rule = 0.5pt + rgb("#D9D9D9")
#let named(name) = highlight(fill: rgb("#F0F1F3"), extent: 1.5pt, radius: 2pt, name)
#let listing(code) = block(width: 100%, fill: rgb("#F7F8F9"), inset: 9pt, radius: 3pt, raw(code))
#let lead(body) = block(above: 1.2em, below: 0.7em, sticky: true, par(body))
#let quoted(body) = context {
  let side = if text.dir == rtl { "right" } else { "left" }
  block(inset: ((side): 12pt), stroke: ((side): 1.5pt + rgb("#D9D9D9")), body)
}
#let callout(label, color, body) = block(width: 100%, inset: (x: 12pt, y: 9pt), stroke: (left: 2.25pt + color, rest: rule), {
  text(fill: color, strong(label))
  parbreak()
  body
})
#let task(done, body) = grid(columns: (1.5em, 1fr), box(width: 0.8em, height: 0.8em, radius: 1.5pt, stroke: 0.7pt + rgb("#568478"), fill: if done { rgb("#568478") }, if done { place(curve(stroke: 1pt + white, curve.move((0.17em, 0.42em)), curve.line((0.34em, 0.6em)), curve.line((0.64em, 0.22em)))) }), body)
#let sheet(columns, align, ..cells) = {
  show table.cell.where(y: 0): strong
  table(columns: columns, align: (x, y) => align.at(x), inset: 6pt, stroke: rule, fill: (x, y) => if y == 0 { rgb("#EAF1F7") }, ..cells)
}
`;
