/*
 * Builds the stores for lists of companies and for categories, each bound to one table of the
 * database. `companies` makes the operations that the company tables share; `ofCategory` adds a
 * search by category and `removable` the deletion of a single company. Table names are written
 * into the SQL text, which is why their type allows only fixed names, while ids and flags are
 * bound as values.
 */
import type { Id } from '../rules/ids'
import type { Category, CommCustSummary } from '../services/records'
import type { Row } from './database'
import { markRead, read, tableOf, write } from './table'

type CompanyTable = 'Customers' | 'NewCustomers' | 'FavCustomers' | 'NewFavCustomers' | 'CategoryCustomers'
type Company = CommCustSummary & { categoryList?: { id: Id }[] }

/** A list of companies with the user's favourites. A company may stand in it twice. */
function companies(table: CompanyTable) {
  const { newRow, convert, add, addAll } = tableOf<Company>(table, {
    from: {
      customerId: 'id',
      // Only the first category is stored, so a company with several is found by
      // `Getcategorycustomer` under that one alone. Without any category the column holds an empty
      // text.
      categoryId: ({ categoryList }) => categoryList?.[0]?.id ?? '',
      commCustIcon: ({ commCustIcon }) => commCustIcon?.filePath ?? '',
      commCustImage: ({ commCustImage }) => commCustImage?.filePath ?? '',
      // The distance can arrive as the text "null" despite its type; it is then stored as 0.
      distance: ({ distance }) => ((distance as unknown) === 'null' ? 0 : distance),
    },
  })
  // A count gives one row even when nothing matches, so `AddOrUpdateCustomers` can read `rows`
  // from the first row: 0 means that the company is added.
  const known = read<{ rows: number }, [companyId: Id]>(`SELECT count(*) AS rows FROM ${table} WHERE customerId=?`)
  return {
    _getNewCouponObj: newRow,
    convertCategory: convert,
    AddCustomer: add,
    AddCustomerstoDB: addAll,
    /** Adds the companies that have no row yet and leaves the others as they are. */
    AddOrUpdateCustomers(records: Company[]) {
      // The companies are checked independently and nobody waits for the outcome. If a count
      // fails, that company is skipped quietly.
      for (const record of records)
        known(record.id).then(
          ([count]) => count!.rows || addAll([record]),
          () => {},
        )
    },
    DeleteCustomers: write(`DELETE FROM ${table}`),
    GetAll: read(`SELECT * FROM ${table}`),
    GetCustomerUpdate: read<never, [favourite: unknown, companyId: Id]>(
      `UPDATE ${table} SET endUserFav=? WHERE customerId=?`,
    ),
  }
}

/**
 * The spread comes first and the extra statement uses the same table name, so both always work on
 * one table.
 */
const ofCategory = (table: 'Customers' | 'NewCustomers') => ({
  ...companies(table),
  Getcategorycustomer: read<Row, [categoryId: Id]>(`SELECT * FROM ${table} WHERE categoryId=?`),
})
const removable = (table: 'FavCustomers' | 'NewFavCustomers' | 'CategoryCustomers') => ({
  ...companies(table),
  GetRemoveCustomer: read<never, [companyId: Id]>(`DELETE FROM ${table} WHERE customerId=?`),
})

export const db_customerfactory = ofCategory('Customers')
export const db_newcustomerfactory = ofCategory('NewCustomers')
export const db_favcustomerfactory = removable('FavCustomers')
export const db_Newfavcustomerfactory = removable('NewFavCustomers')
export const db_categorycustomersfactory = removable('CategoryCustomers')
/**
 * The same object under a second name: both share the table CategoryCustomers, and clearing one
 * empties the other.
 */
export const db_newcategorycustomersfactory = db_categorycustomersfactory

const categories = tableOf<Category>('Category', {})
export const db_categoryfactory = {
  convertCategory: categories.convert,
  AddCategory: categories.add,
  AddCategoryDATA: categories.addAll,
  ClearCategorys: write('DELETE FROM Category'),
  GetAll: read('SELECT * FROM Category'),
  ChangeReadStatus: markRead('Category'),
}
