/*
 * Turns the totals of a report's reply into labelled amounts for the chosen type of report. The
 * sums that several types share are read first; then the function for the type is picked from a
 * record and arranges them. Only the report on all transactions also gets a net calculation.
 */
import { readAmount, readCharge } from '../../rules/money'
import type { BatchReportTotals } from '../../services/customer/pointofsale'
import type { Reply, TypeName } from './reports'

/**
 * Amounts that are taken off stand here as they were read; the minus sign is found only in the
 * terms of the net.
 */
type Line = [label: string, amount: number]
interface Sums {
  lines: Line[]
  /**
   * Filled only for all transactions of a company with cash back.
   */
  returned?: Line[]
  /** The last line: its terms with their signs, and the result */
  net?: { terms: [sign: string, amount: number][]; result: number }
}

/** The sums of a report's type, for a company with cash back or without. Servers leave out a sum over nothing. */
export function sumsOf({ totals, rows }: Reply, type: TypeName, cashBack: boolean): Sums {
  // The contributions are excluded because they are a list, not a single sum.
  const amount = (name: Exclude<keyof BatchReportTotals, 'contributes'>) => readCharge(totals[name])
  // payments that are there have a total, known or not
  const paid = (rows.length ? readAmount : readCharge)(totals.totalTransProcessed)
  const [refunds, cancelled] = [amount('totalRefundProcessed'), amount('totalCancelledAmount')]
  const [back, fees, vat] = [amount('totalCashBackAmt'), amount('totalCashBackCC'), amount('totalCashBackVat')]
  // A missing list counts as no contributions, and one without a name gets a general label.
  const given = (totals.contributes ?? []).map(({ metaDataName = 'Contribution', ...parts }) => ({
    name: metaDataName,
    amount: readCharge(parts.amount),
    fee: readCharge(parts.conCC),
    vat: readCharge(parts.vatAmt),
  }))
  // Fees and VAT count too: an amount of 100 with a fee of 3 and VAT of 1 adds 104.
  const contributed = given.reduce((sum, part) => sum + part.amount + part.fee + part.vat, 0)
  // Gives three lines for each contribution above zero, kept together in the order of the reply.
  const contributions = (total: string) =>
    given
      .filter((part) => part.amount > 0)
      .flatMap((part): Line[] => [
        [`${total}${part.name} Processed :`, part.amount],
        [`${total}Convenience Fees Processed :`, part.fee],
        [`${total}Convenience VAT Processed :`, part.vat],
      ])

  // The record must have an entry for every type, and its entries are functions, so only the
  // chosen report is worked out.
  const ofType: Record<TypeName, () => Sums> = {
    ALL() {
      if (!cashBack)
        return {
          lines: [
            ['Total Transactions Processed :', paid],
            ...contributions('Total '),
            ['Total Refunds Processed :', refunds],
            ['Total Cancelled Transactions Processed :', cancelled],
          ],
          net: {
            terms: [
              ['', paid],
              ['+', contributed],
              ['-', refunds],
              ['-', cancelled],
            ],
            result: paid + contributed - refunds - cancelled,
          },
        }
      // The first sum includes the other two, which is why they are subtracted for its own line
      // below. With 50, 3 and 1 the lines show 46, 3 and 1, which add up to 50 again.
      const [all, allFees, allVat] = [
        amount('totalCashBackRefundAmt'),
        amount('totalCashBackRefundCC'),
        amount('totalCashBackRefundVat'),
      ]
      // Contributions are part of the gross here, so the net has no term for them. Paid 100, cash
      // back 50, fees 3, VAT 1 and contributions 6 make 160; with 80 returned, the net is 80.
      const gross = contributed + paid + fees + vat + back
      const returned = refunds + all + cancelled
      return {
        lines: [
          ['Gross Transaction Processed :', gross],
          ['Total Scan & Pay Processed :', paid],
          ['CASH Back Processed :', back],
          ['Convenience Fees Processed :', fees],
          ['Convenience VAT Processed :', vat],
          ...contributions(''),
        ],
        returned: [
          ['$can & Pay Refunds :', refunds],
          ['CashBack Refunds :', all - allFees - allVat],
          ['Convenicence Fees Refunds :', allFees],
          ['Convenicence Fees VAT Refunds :', allVat],
          ['Cancelled Processed :', cancelled],
        ],
        net: {
          terms: [
            ['', gross],
            ['-', returned],
          ],
          result: gross - returned,
        },
      }
    },
    'Contribution Transactions': () => ({ lines: contributions('Total ') }),
    Refunds: () => ({ lines: [['Total Scan & Pay Refunds :', refunds]] }),
    'Cancelled Transactions': () => ({ lines: [['Total Cancelled Transactions Processed :', cancelled]] }),
    Cashback: () => ({
      lines: [
        ['Total CASH Back Processed :', back],
        ['Total Net CASH Back Convenience Fee Processed :', fees],
        ['Total Net CASH Back VAT Processed :', vat],
      ],
    }),
    Revenue: () => ({ lines: [['Total Revenue Processed :', amount('totalRevPartRev')]] }),
  }
  return ofType[type]()
}
