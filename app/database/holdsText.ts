import { Q } from '@nozbe/watermelondb';

import { toPattern } from '@/lib/searchText';

const glob = (columns: string[], pattern: string) =>
  Q.or(
    columns.map((column) =>
      // The first half says which column is meant, for whoever reads the query. A name that isn't one fails there.
      Q.and(Q.where(column, Q.notEq(null)), Q.unsafeSqlExpr(`"${column}" glob '${pattern}'`)),
    ),
  );

/** A condition: one of the columns holds what was typed, whatever the case of its letters. */
export const holdsText = (columns: string[], typed: string) => glob(columns, `*${toPattern(typed)}*`);

/** A condition: the column begins with what was typed. */
export const beginsWithText = (column: string, typed: string) => glob([column], `${toPattern(typed)}*`);

/** A condition: one of the columns is what was typed, whatever the case of its letters. */
export const equalsText = (columns: string[], typed: string) => glob(columns, toPattern(typed));
