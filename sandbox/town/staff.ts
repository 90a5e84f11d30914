/** An employee of a premium point of sale, who signs in on the phone of an app user. */
export interface Employee {
  empId: string
  commCustId: string
  empName: string
  role: 'manager' | 'clerk'
  password: string
  status: 'active' | 'inactive'
  /** Number of the phone on which the employee is signed in */
  phone?: string
}

export const employees = (): Employee[] => [
  { empId: 'opal', commCustId: 'k3', empName: 'Opal Sands', role: 'manager', password: 'Cake4you!', status: 'active' },
  { empId: 'percy', commCustId: 'k3', empName: 'Percy Bain', role: 'clerk', password: 'Bread2go!', status: 'active' },
  {
    empId: 'quincy',
    commCustId: 'k30',
    empName: 'Quincy Taylor',
    role: 'manager',
    password: 'Books4all!',
    status: 'active',
  },
]
