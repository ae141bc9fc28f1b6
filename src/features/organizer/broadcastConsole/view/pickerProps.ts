/** Of what is chosen for a broadcast before it begins. */
export interface PickerProps<Value> {
  value: Value;
  onChange: (value: Value) => void;
  disabled?: boolean;
  /** The broadcast runs, and it is settled. */
  locked?: boolean;
}
