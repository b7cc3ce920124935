import { isEqual } from "@/values/isEqual";

/**
 * What the user has changed in one opening of a record's form. Another device may change the record meanwhile: a form
 * that saves all its fields would take that back.
 */
export class OwnChanges<Values extends object> {
  /** A field stays among them when it is set back after a failed save: that may have got through. */
  private readonly names = new Set<keyof Values>();

  /** `together`: fields that mean something only as a whole, such as those of an address. */
  constructor(
    private readonly opened: Values,
    private readonly together: (keyof Values)[] = [],
  ) {}

  /** The changed fields alone, for what the back office takes field by field. */
  of(entered: Values): Partial<Values> {
    for (const name in entered) {
      if (isEqual(entered[name], this.opened[name])) continue;
      for (const each of this.together.includes(name) ? this.together : [name]) this.names.add(each);
    }
    return Object.fromEntries([...this.names].map((name) => [name, entered[name]])) as Partial<Values>;
  }

  /** For what it takes only as a whole: the values of the record as it is now, and the changed ones over them. */
  layOver(now: Values, entered: Values): Values {
    return { ...now, ...this.of(entered) };
  }
}
